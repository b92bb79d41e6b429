/*
 * Lists the people who can be booked, with a search field above and a button for more below.
 * Search text, candidates and choice belong to the parent. A tap and a confirmed choice are
 * separate: the children open under the tapped row at once, while its tick waits for isChosen.
 */
import { Fragment, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { AppText } from '@/ui/AppText';
import { SearchField } from '@/ui/SearchField';
import { space } from '@/ui/theme';
import { Choice } from './Choice';
import type { BookingWard } from './createBooking';

interface BookingWardsProps {
  candidates: BookingWard[];
  hasMore: boolean;
  search: string;
  /** Whom the trainer has tapped last. */
  tapped: BookingWard | null;
  /** It is known that they may be booked. */
  isChosen: boolean;
  disabled: boolean;
  onSearch: (text: string) => void;
  onChoose: (ward: BookingWard) => void;
  onMore: () => void;
  /** Under the tapped one, where the trainer is looking. */
  children: ReactNode;
}

/** Whom to book. */
export function BookingWards({
  candidates,
  hasMore,
  search,
  tapped,
  isChosen,
  disabled,
  onSearch,
  onChoose,
  onMore,
  children,
}: BookingWardsProps) {
  // Another search doesn't hide who is being booked.
  const isListed = !tapped || candidates.some(({ user_id }) => user_id === tapped.user_id);
  // If the search no longer returns the tapped ward, they are put on top; if it does, the list is
  // left as it is, so they aren't shown twice.
  const wards = isListed ? candidates : [tapped, ...candidates];
  return (
    <>
      <SearchField label="Найти подопечного" value={search} onChangeText={onSearch} maxLength={160} />
      {candidates.length === 0 && (
        <AppText variant="small" tone="muted">
          Здесь подопечные, разрешившие назначение тренировок.
        </AppText>
      )}
      <View>
        {wards.map((ward, at) => {
          // With nobody tapped the right side is undefined, which matches no id.
          const isTapped = ward.user_id === tapped?.user_id;
          // The position keeps keys distinct if an id comes twice. It also means that a row which
          // changes place is mounted anew, with the children under it.
          return (
            <Fragment key={`${ward.user_id} ${at}`}>
              <Choice
                name={ward.display_name}
                isChosen={isTapped && isChosen}
                disabled={disabled}
                onPress={() => onChoose(ward)}
              />
              {isTapped && !!children && <View style={styles.under}>{children}</View>}
            </Fragment>
          );
        })}
      </View>
      {hasMore && <EditorAction label="Ещё подопечные" onPress={onMore} />}
    </>
  );
}

const styles = StyleSheet.create({ under: { paddingVertical: space.sm } });
