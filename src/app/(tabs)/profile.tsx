export { ProfileComingSoonScreen as default } from '@/shell/ProfileComingSoonScreen';
