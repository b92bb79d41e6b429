import type { ReactElement, ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { AppText } from './AppText';
import { Body } from './Body';
import { List } from './List';
import { Notice } from './Notice';
import { space } from './theme';

interface FoodSearchListProps<Food> {
  isSearching: boolean;
  searchingText: string;
  errorText: string;
  /** What was found, in order. A text is the heading of the foods after it. */
  lines: readonly (Food | string)[];
  renderFood: (food: Food) => ReactElement;
  /** Stands in place of an empty list. */
  empty?: ReactNode;
}

/** What stands under a food search's field. It scrolls by itself: give its screen or sheet `scroll={false}`. */
export function FoodSearchList<Food extends object>(props: FoodSearchListProps<Food>) {
  const { isSearching, searchingText, errorText, lines, renderFood, empty } = props;
  const remark = (content: ReactNode) => <Body bottomInset={0}>{content}</Body>;
  if (isSearching) return remark(<Notice kind="busy" text={searchingText} />);
  if (errorText) return remark(<Notice kind="error" text={errorText} />);
  if (lines.length === 0) return remark(empty);

  return (
    <List
      aria-label="Найденные продукты"
      data={lines}
      keyExtractor={(_, place) => String(place)}
      initialNumToRender={8}
      ItemSeparatorComponent={null}
      renderItem={({ item: line }) =>
        typeof line === 'string' ? (
          <AppText variant="eyebrow" tone="accentSoft" role="heading" aria-level={2} style={styles.heading}>
            {line}
          </AppText>
        ) : (
          renderFood(line)
        )
      }
    />
  );
}

const styles = StyleSheet.create({ heading: { paddingTop: space.lg, paddingBottom: space.xs } });
