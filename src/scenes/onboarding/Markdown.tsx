/** Renders Markdown from the CMS, such as the privacy policy. */
import { Divisory, Text } from '@ui/kit';
import { FontSize, Spacing } from '@ui/tokens';
import type { Token } from 'marked';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { openLink } from '@/platform/links';

/**
 * Font sizes by heading level, largest first. Level 1 is at index 0 and gets 32, and level 6 is at
 * index 5 and gets 11.
 */
const HEADINGS = [32, 24, 18, 16, 13, 11];

/**
 * Loads the parser only when a text has to be read. The lexer returns tokens and not HTML, and the
 * components below turn these into native views.
 */
export const readMarkdown = async (text: string) => (await import('marked')).lexer(text);

export const Markdown = ({ tokens }: { tokens: Token[] }) => <Blocks tokens={tokens} />;

/**
 * Tokens without nested parts give undefined. Blocks then renders nothing, while Inline falls back
 * to the token's own text.
 */
const partsOf = (token: Token): Token[] | undefined => ('tokens' in token ? token.tokens : undefined);

const Blocks = ({ tokens = [] }: { tokens?: Token[] }) =>
  // biome-ignore lint/suspicious/noArrayIndexKey: a text's parts never move.
  tokens.map((token, index) => <Block key={index} token={token} />);

function Block({ token }: { token: Token }): ReactNode {
  switch (token.type) {
    // A block of raw HTML is left out together with its text. Link definitions need no output,
    // because the lexer has already put their targets into the link tokens.
    case 'space':
    case 'def':
    case 'html':
      return null;
    case 'hr':
      return <Divisory />;
    case 'heading':
      return (
        <Text role="heading" font="bold" style={[styles.block, { fontSize: HEADINGS[token.depth - 1] }]}>
          <Inline token={token} />
        </Text>
      );
    case 'list':
      // Each item goes through Blocks again, so lists inside lists work. An ordered list that
      // starts at 3 numbers its items "3.", "4." and so on.
      return token.items.map((item: Token, index: number) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: as above.
        <View key={index} style={styles.item}>
          <Text style={styles.text}>{token.ordered ? `${Number(token.start) + index}.` : '•'}</Text>
          <View style={styles.itemText}>
            <Blocks tokens={partsOf(item)} />
          </View>
        </View>
      ));
    case 'blockquote':
      return <Blocks tokens={partsOf(token)} />;
    // Covers paragraphs and the text of list items. Other types with a text, such as code blocks,
    // also appear as plain paragraphs.
    default:
      return (
        <Text font="regular" style={[styles.block, styles.text]}>
          <Inline token={token} />
        </Text>
      );
  }
}

/** Renders the text of a line with its bold and italic parts and links. */
function Inline({ token }: { token: Token }): ReactNode {
  // Renders the nested parts first, so styles can be combined, as with italics inside bold text. A
  // token without parts supplies its plain text, or nothing if it has none.
  const content =
    partsOf(token)?.map((part, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: as above.
      <Inline key={index} token={part} />
    )) ?? ('text' in token ? token.text : '');
  switch (token.type) {
    case 'br':
      return '\n';
    // Drops only the tag itself. Text between two inline tags has its own token and stays visible.
    case 'html':
      return null;
    case 'strong':
      return (
        <Text font="bold" size="smaller">
          {content}
        </Text>
      );
    case 'em':
      return <Text style={[styles.text, styles.slanted]}>{content}</Text>;
    case 'link':
      return (
        <Text
          role="link"
          font="bold"
          size="smaller"
          onPress={() => openLink(token.href).catch((error) => logError('cv_privacy_policy_error', error))}
        >
          {content}
        </Text>
      );
    // Plain text ends here, and so does the paragraph or heading that Block passes in. Block has
    // already set the style for those, so only the content is returned.
    default:
      return content;
  }
}

const styles = StyleSheet.create({
  block: { marginBottom: Spacing.medium },
  text: { fontSize: FontSize.smaller, lineHeight: 1.5 * FontSize.smaller, textAlign: 'justify' },
  slanted: { fontStyle: 'italic' },
  item: { flexDirection: 'row', gap: Spacing.small },
  itemText: { flex: 1 },
});
