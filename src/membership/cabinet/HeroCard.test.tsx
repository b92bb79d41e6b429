import { render, screen } from '@testing-library/react-native';
import { readMembershipProfile } from '@/lib/membership/membershipRecords';
import { createCabinet } from './createCabinet';
import { HeroCard } from './HeroCard';

test.each([
  ['2026-03-05T23:30:00Z', '06.03.2026'],
  ['05.03.2026', '05.03.2026'],
])('a member admitted on %s reads %s', (member_since, day) => {
  const { data } = createCabinet({ openPersonalData() {}, leaveForProfile() {}, startAfresh() {} });
  const record = readMembershipProfile({ state: 'member_active', membership: { member_since } });
  render(<HeroCard state={{ ...data.get(), record }} />);
  expect(screen.getByText(new RegExp(`с ${day}$`))).toBeOnTheScreen();
});
