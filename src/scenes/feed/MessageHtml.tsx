/**
 * Shows an article's HTML. The HTML comes from outside, so only known elements are drawn, and no script can run. Links
 * open in the wallet's browser, and videos play inside the article.
 */
import { Text } from '@ui/kit';
import { FontSize, Spacing } from '@ui/tokens';
import { ElementType, parseDocument } from 'htmlparser2';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { VIDEO_PLAYER } from '@/config/links';
import { deviceOS } from '@/platform/device';
import { CorvaneBrowser } from '@/platform/pageView/CorvaneBrowser';
import { CONTAINER_WIDTH, Thumbnail } from './articleParts';
import { parseMessage } from './parseMessage';

interface TextOptions {
  fontSize: number;
  lineHeight: number;
  onOpenLink: (url: string) => void;
}

type Props = Partial<TextOptions> & Pick<TextOptions, 'onOpenLink'> & { message?: string };

export function MessageHtml({ message = '', fontSize = FontSize.button, lineHeight = Spacing.big, onOpenLink }: Props) {
  const { children } = parseDocument(parseMessage(message) ?? '');
  return <Blocks nodes={children} options={{ fontSize, lineHeight, onOpenLink }} />;
}

type ChildNode = ReturnType<typeof parseDocument>['children'][number];
type Element = Extract<ChildNode, { attribs: unknown }>;

const isText = (node: ChildNode) => node.type === ElementType.Text;
/**
 * Returns whether a node is an ordinary element. Scripts and styles have node types of their own, so they are never
 * drawn.
 */
const isTag = (node: ChildNode): node is Element => node.type === ElementType.Tag;

const BLOCKS = /^(?:address|article|blockquote|div|figure|h[1-6]|hr|img|li|ol|p|pre|section|table|tr|ul|youtube)$/;
const BOLD = /^(?:b|strong|h[1-6]|th)$/;
const SLANTED = /^(?:i|em)$/;

const isBlock = (node: ChildNode): node is Element =>
  isTag(node) && (BLOCKS.test(node.name) || node.children.some(isBlock));

/** Removes white space at the start or the end of a paragraph. */
function trim(nodes: readonly ChildNode[], end: 'trimStart' | 'trimEnd') {
  const node = nodes.at(end === 'trimStart' ? 0 : -1);
  if (!node) return;
  if (isText(node)) node.data = node.data[end]();
  else if (isTag(node)) trim(node.children, end);
}

/** Groups each run of adjacent text and inline elements into one paragraph. Block elements stay separate. */
function paragraphsOf(nodes: readonly ChildNode[]) {
  const groups: (Element | ChildNode[])[] = [];
  for (const node of nodes) {
    const last = groups.at(-1);
    if (isBlock(node)) groups.push(node);
    else if (Array.isArray(last)) last.push(node);
    else groups.push([node]);
  }
  for (const group of groups) {
    const paragraph = Array.isArray(group) ? group : group.children;
    trim(paragraph, 'trimStart');
    trim(paragraph, 'trimEnd');
  }
  return groups;
}

const hasContent = (node: ChildNode): boolean =>
  isText(node) ? node.data.trim() !== '' : isTag(node) && node.children.some(hasContent);

const Blocks = ({ nodes, options }: { nodes: readonly ChildNode[]; options: TextOptions }) => (
  <View style={styles.blocks}>
    {paragraphsOf(nodes).map((part, index) =>
      Array.isArray(part) ? (
        part.some(hasContent) && (
          // biome-ignore lint/suspicious/noArrayIndexKey: a text's parts never move.
          <Paragraph key={index} options={options}>
            <Inline nodes={part} options={options} />
          </Paragraph>
        )
      ) : (
        // biome-ignore lint/suspicious/noArrayIndexKey: as above.
        <Block key={index} element={part} options={options} />
      ),
    )}
  </View>
);

const Paragraph = ({ children, options: { fontSize, lineHeight } }: { children: ReactNode; options: TextOptions }) => (
  <Text
    selectable
    font="regular"
    align={deviceOS === 'ios' ? 'justify' : 'left'}
    color="feed.secondaryText"
    style={{ fontSize, lineHeight }}
  >
    {children}
  </Text>
);

function Block({ element, options }: { element: Element; options: TextOptions }) {
  const { name, attribs, children } = element;
  if (name === 'img') return <Thumbnail url={webAddress(attribs.src)} />;
  if (name === 'youtube') return <Video player={attribs.src ?? ''} />;
  if (children.some(isBlock)) return <Blocks nodes={children} options={options} />;
  if (!children.some(hasContent)) return null;
  return (
    <Paragraph options={options}>
      {name === 'li' && '•  '}
      <Inline nodes={[element]} options={options} />
    </Paragraph>
  );
}

const Inline = ({ nodes, options }: { nodes: readonly ChildNode[]; options: TextOptions }): ReactNode =>
  nodes.map((node, index) => {
    if (isText(node)) return node.data;
    if (!isTag(node)) return null;
    if (node.name === 'br') return '\n';
    const href = node.name === 'a' ? webAddress(node.attribs.href) : undefined;
    return (
      <Text
        // biome-ignore lint/suspicious/noArrayIndexKey: as above.
        key={index}
        font={BOLD.test(node.name) ? 'bold' : 'regular'}
        color={href ? 'common.text' : 'feed.secondaryText'}
        style={[
          { fontSize: options.fontSize, lineHeight: options.lineHeight },
          SLANTED.test(node.name) && styles.slanted,
          href !== undefined && styles.link,
        ]}
        {...(href && { role: 'link', onPress: () => options.onOpenLink(href) })}
      >
        <Inline nodes={node.children} options={options} />
      </Text>
    );
  });

const webAddress = (url = '') => (/^https?:\/\//i.test(url) ? url : undefined);

const PLAYER_OPTIONS = 'enablejsapi=1&modestbranding=1&playsinline=1&showinfo=0&rel=0&fs=1';

/**
 * Only plays videos of the known video service. The article's HTML could name any web page as the player, and that page
 * would then open inside the article.
 */
const Video = ({ player }: { player: string }) =>
  player.startsWith(VIDEO_PLAYER) ? (
    <View testID="article-video" style={styles.video}>
      <CorvaneBrowser url={`${player}?${PLAYER_OPTIONS}`} address="" incognito />
    </View>
  ) : null;

const styles = StyleSheet.create({
  blocks: { gap: 16 },
  slanted: { fontStyle: 'italic' },
  link: { textDecorationLine: 'underline' },
  video: {
    width: Math.min(CONTAINER_WIDTH, 640),
    height: Math.min(Math.trunc(CONTAINER_WIDTH / 2), 320),
    alignSelf: 'center',
    borderRadius: 8,
    overflow: 'hidden',
  },
});
