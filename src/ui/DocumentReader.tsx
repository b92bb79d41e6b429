import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Button } from './Button';
import { Divider } from './Divider';
import { type DocumentBlock, documentBlocks } from './documentBlocks';
import { List } from './List';
import type { Refresh } from './PullToRefresh';
import { Sheet } from './Sheet';
import { space } from './theme';

interface DocumentTextProps {
  /** Plain text, as `documentBlocks` reads it. */
  text: string;
  selectable?: boolean;
  /** Stands above the text, behind a line. `renderText` is not applied to it. */
  preface?: string;
  /** Draws a line's words, for a text with links in it. */
  renderText?: (text: string) => ReactNode;
}

interface DocumentReaderProps extends DocumentTextProps {
  open: boolean;
  title: string;
  eyebrow?: string;
  buttonLabel?: string;
  /** Stands in the text's place while that is loading or has failed. */
  placeholder?: ReactNode;
  onClose: () => void;
}

/** The window for long texts. One may be opened over another. */
export function DocumentReader({
  open,
  title,
  eyebrow,
  buttonLabel = 'Закрыть',
  placeholder,
  onClose,
  ...text
}: DocumentReaderProps) {
  return (
    <Sheet
      tall
      scroll={!!placeholder}
      open={open}
      title={title}
      eyebrow={eyebrow}
      closeLabel="Свернуть документ"
      onClose={onClose}
      footer={<Button label={buttonLabel} onPress={onClose} />}
    >
      {placeholder || <DocumentText {...text} />}
    </Sheet>
  );
}

/** Draws only the paragraphs near the view. It scrolls by itself: give its screen `scroll={false}`. */
export function DocumentText({
  text,
  preface,
  selectable = false,
  renderText,
  refresh,
}: DocumentTextProps & { refresh?: Refresh }) {
  const opening = preface ? documentBlocks(`${preface}\n___`) : [];
  return (
    <List
      data={[...opening, ...documentBlocks(text)]}
      keyExtractor={(_, index) => String(index)}
      renderItem={({ item, index }) => (
        <Block
          block={item}
          selectable={selectable}
          renderText={index < opening.length ? undefined : renderText}
        />
      )}
      refresh={refresh}
      initialNumToRender={10}
      ItemSeparatorComponent={null}
      // Android can't select text in a list that detaches its rows.
      removeClippedSubviews={false}
    />
  );
}

/** For a short text within a page, which scrolls with it. */
export const DocumentPassage = ({
  text,
  selectable = false,
}: Pick<DocumentTextProps, 'text' | 'selectable'>) => (
  <View>
    {documentBlocks(text).map((block, index) => (
      <Block key={index} block={block} selectable={selectable} />
    ))}
  </View>
);

/** In Russian a line never begins with a dash. */
const withBoundDashes = (text: string) => text.replaceAll(' —', '\u00A0—');

/** Each block is a text of its own, so that a screen reader can step through clauses and jump between sections. */
function Block({
  block: { kind, text },
  selectable,
  renderText = withBoundDashes,
}: Omit<DocumentTextProps, 'text' | 'preface'> & { block: DocumentBlock }) {
  if (kind === 'divider') {
    return (
      <View style={styles.divider}>
        <Divider />
      </View>
    );
  }
  if (kind === 'heading') {
    return (
      <AppText
        variant="subheading"
        tone="accent"
        role="heading"
        aria-level={2}
        selectable={selectable}
        style={styles.heading}
      >
        {renderText(text)}
      </AppText>
    );
  }
  return (
    <View style={kind === 'item' ? styles.item : styles.paragraph}>
      {kind === 'item' && (
        <AppText aria-hidden tone="accentSoft" selectable={false} style={styles.line}>
          •
        </AppText>
      )}
      <AppText tone="soft" selectable={selectable} style={[styles.line, styles.words]}>
        {renderText(text)}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  divider: { paddingTop: space.lg },
  heading: { paddingTop: space.lg },
  paragraph: { paddingTop: space.md },
  item: { flexDirection: 'row', gap: space.sm, paddingTop: space.xs, paddingLeft: space.xs },
  line: { lineHeight: 24 },
  words: { flexShrink: 1, minWidth: 0 },
});
