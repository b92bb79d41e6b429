import { AppText, type AppTextProps } from './AppText';

/** Where such a line has to wrap, it does so after a dot: never between "Б" and its figure. */
const unbroken = (text: string) => text.replace(/(?<![·•:]) /g, '\u00a0');

/** A line such as "250 ккал · Б 31 · Ж 4 · У 0". */
export function FigureLine({ children, ...text }: AppTextProps & { children: string }) {
  return (
    <AppText variant="small" tone="muted" {...text}>
      {unbroken(children)}
    </AppText>
  );
}
