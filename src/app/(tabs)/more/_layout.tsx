export { MemberStack as default } from '@/ui/MemberStack';
