export { MemberStack as default } from '@/ui/MemberStack';

export const unstable_settings = { anchor: 'index' };
