import { withoutForeignChoices } from '@/shell/withoutForeignChoices';

/** The router calls it for every link that opens the app or reaches it while it runs. */
export const redirectSystemPath = ({ path }: { path: string }) => withoutForeignChoices(path);
