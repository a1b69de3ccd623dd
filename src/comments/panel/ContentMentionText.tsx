import { memo, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { redoMarkupSymbol, truncateMarkup } from '../commentMarkup';
import { getMentionedEmails, renderMention } from '../mentions';
import { readRichText, type TextRun } from '../richText';
import { usePeople } from '../usePeople';

interface RunProps extends TextRun {
  /** True for text that describes an action, such as resolving a thread. */
  isStatus: boolean;
}

const Run = ({ text, isMention, isStatus, bold, italic, strike, ...look }: RunProps) => (
  <Text
    {...look}
    bold={bold || isMention}
    italic={italic || isStatus}
    gray={isStatus}
    color={isMention ? Colors.ANNOTATION_1 : undefined}
    style={[styles.inherited, strike && styles.strike]}
  >
    {text}
  </Text>
);

/** Shown at first. Comments may be as long as a book, and the panel shows dozens at once. */
const INITIAL_CHARACTERS = 5000;
const CHARACTERS_PER_PARAGRAPH = 50;

/** Shows a comment with people's names instead of their email addresses. */
export const ContentMentionText = memo(function ContentMentionText({
  content = '',
  stateModel,
}: {
  content?: string;
  stateModel?: string;
}) {
  const [maxCharacters, setMaxCharacters] = useState(INITIAL_CHARACTERS);
  const html = useMemo(() => redoMarkupSymbol(truncateMarkup(content, maxCharacters)), [content, maxCharacters]);
  const people = usePeople(useMemo(() => getMentionedEmails(html), [html]));
  const paragraphs = useMemo(() => readRichText(renderMention(html, people)), [html, people]);
  const shown = paragraphs.slice(0, maxCharacters / CHARACTERS_PER_PARAGRAPH);
  const isTruncated = content.length > maxCharacters || shown.length < paragraphs.length;
  const isStatus = stateModel === 'Marked';
  return (
    <View style={styles.text}>
      {shown.map(({ marker, runs }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: paragraphs have no id
        <Text key={index} style={styles.line}>
          {marker && `${marker} `}
          {runs.map((run, runIndex) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: runs have no id
            <Run key={runIndex} {...run} isStatus={isStatus} />
          ))}
        </Text>
      ))}
      {isTruncated && (
        <Text color={Colors.PRIMARY} onPress={() => setMaxCharacters(maxCharacters * 4)}>
          Show more
        </Text>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  text: { maxWidth: '90%' },
  // In the browser, an empty line would have no height.
  line: { lineHeight: 20, minHeight: 20 },
  inherited: { lineHeight: 20 },
  strike: { textDecorationLine: 'line-through' },
});
