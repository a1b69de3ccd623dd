import { memo, useContext, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { redoMarkupSymbol } from '../commentMarkup';
import { renderMention } from '../mentions';
import { readRichText, type TextRun } from '../richText';

const Run = ({ text, isMention, bold, strike, ...look }: TextRun) => (
  <Text
    {...look}
    bold={bold || isMention}
    color={isMention ? Colors.ANNOTATION_1 : undefined}
    style={[styles.inherited, strike && styles.strike]}
  >
    {text}
  </Text>
);

/** A comment as it was written, with people's names in place of their addresses. */
export const ContentMentionText = memo(function ContentMentionText({
  content = '',
  stateModel,
}: {
  content?: string;
  stateModel?: string;
}) {
  const { suggestions } = useContext(ViewerContext);
  const paragraphs = useMemo(
    () => readRichText(renderMention(redoMarkupSymbol(content), suggestions)),
    [content, suggestions],
  );
  const isStatus = stateModel === 'Marked';
  return (
    <View style={styles.text}>
      {paragraphs.map(({ marker, runs }, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: paragraphs have nothing but their place
        <Text key={place} italic={isStatus} color={isStatus ? Colors.NEUTRAL_60 : undefined} style={styles.line}>
          {marker && `${marker} `}
          {runs.map((run, runPlace) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: neither have the pieces of one
            <Run key={runPlace} {...run} />
          ))}
        </Text>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  text: { maxWidth: '90%' },
  line: { lineHeight: 20 },
  inherited: { lineHeight: 20 },
  strike: { textDecorationLine: 'line-through' },
});
