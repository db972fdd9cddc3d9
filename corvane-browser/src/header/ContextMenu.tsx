import { CVIcon, Divisory, Text, Touchable } from '@ui/kit';
import { type ComponentProps, type ReactNode, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Modal } from '@/platform/navigation/Modal';
import { type Place, placeOnScreen } from '@/platform/screen';
import { useTheme } from '../base/contexts';

type Glyph = ComponentProps<typeof CVIcon>['name'];

export interface MenuEntry {
  onPress: () => void;
  title?: string;
  /** Icon of an entry whose group is shown as a row. Such entries have no title. */
  icon?: Glyph;
  /** Name of the icon for screen readers. */
  name?: string;
  leftIcon?: Glyph;
  rightIcon?: Glyph;
  testID?: string;
}

interface Props {
  /** The content of the button that opens the menu. */
  children: ReactNode;
  containerWidth: number;
  btnSize?: number;
  /** The entries of each group, in the order in which the groups are shown. */
  options: Readonly<Record<string, readonly MenuEntry[]>>;
  /** Groups whose entries are shown side by side. The entries of all other groups are shown one below the other. */
  optionTypes?: Readonly<Record<string, 'row'>>;
  testID?: string;
  label: string;
  /** The menu closes when this value changes. */
  closeOn?: number;
}

/** A button that opens a menu. The menu covers the button, and their right edges are aligned. */
export function ContextMenu({
  children,
  containerWidth,
  btnSize = 30,
  options,
  optionTypes = {},
  closeOn,
  ...button
}: Props) {
  const trigger = useRef<View>(null);
  const [place, setPlace] = useState<Place>();
  const [isOpen, setOpen] = useState(false);
  const { background, borderColor } = useTheme().theme.browser.contextMenu;

  async function open() {
    if (trigger.current) setPlace(await placeOnScreen(trigger.current));
    setOpen(true);
  }
  const close = () => setOpen(false);
  const [lastCloseOn, setLastCloseOn] = useState(closeOn);
  if (closeOn !== lastCloseOn) {
    setLastCloseOn(closeOn);
    close();
  }
  const choose = ({ onPress }: MenuEntry) => {
    close();
    onPress();
  };
  return (
    <View ref={trigger} collapsable={false}>
      <Touchable aria-label={button.label} aria-haspopup="menu" onPress={open} testID={button.testID}>
        {children}
      </Touchable>
      <Modal
        aria-label={button.label}
        visible={isOpen}
        transparent
        statusBarTranslucent
        animationType="fade"
        supportedOrientations={['portrait', 'landscape']}
        onRequestClose={close}
      >
        <Pressable aria-hidden tabIndex={-1} onPress={close} style={StyleSheet.absoluteFill} />
        {place && (
          <View
            role="menu"
            style={[
              styles.menu,
              { width: containerWidth, top: place.y, left: place.x - (containerWidth - btnSize) },
              { backgroundColor: background, borderColor },
            ]}
          >
            {Object.entries(options).map(([name, entries], index) => (
              <View key={name}>
                {index > 0 && <Divisory borderColor="common.divisoryThree" />}
                <View style={optionTypes[name] && styles.row}>
                  {entries.map((entry) => (
                    <Entry key={entry.testID ?? entry.title} entry={entry} onPress={() => choose(entry)} />
                  ))}
                </View>
              </View>
            ))}
          </View>
        )}
      </Modal>
    </View>
  );
}

function Entry({ entry, onPress }: { entry: MenuEntry; onPress: () => void }) {
  const { title, icon, name, leftIcon, rightIcon, testID } = entry;
  return (
    <Touchable
      role="menuitem"
      onPress={onPress}
      testID={testID}
      aria-label={name}
      style={icon ? styles.glyph : styles.entry}
    >
      {icon && <CVIcon name={icon} size={19} color="browser.contextMenu.icon" />}
      {leftIcon && <CVIcon name={leftIcon} size={19} color="browser.contextMenu.icon" />}
      {title ? (
        <Text size="xsmall" numberOfLines={1} color="browser.contextMenu.text" style={styles.title}>
          {title.toUpperCase()}
        </Text>
      ) : null}
      {rightIcon && <CVIcon name={rightIcon} size={19} color="browser.contextMenu.icon" />}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  menu: {
    position: 'absolute',
    minHeight: 64,
    borderWidth: 1,
    borderRadius: 12,
    overflow: 'hidden',
    boxShadow: '0px 8px 24px rgba(0, 0, 0, 0.35)',
  },
  row: { flexDirection: 'row' },
  glyph: { flex: 1, height: 52, alignItems: 'center', justifyContent: 'center' },
  entry: { height: 48, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16, gap: 12 },
  title: { flex: 1 },
});
