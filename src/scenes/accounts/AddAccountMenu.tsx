/** Menu of the ways to add an account: create, restore, import a private key, or watch an address. */
import { InfoBalloon } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import type { IconName } from '@ui/icons/CVIcon';
import { Container, CVIcon, Gradient, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { ScrollView, StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import type { AddAccountType } from './types';

/**
 * One entry of the menu. It holds translation keys instead of finished texts, so the list can be
 * built once when the module loads, while each card looks up its texts when it is drawn.
 */
interface Way {
  /**
   * Tells the `createAccount` screen which way was chosen. It is also the card's React key, so two
   * entries must not share a type.
   */
  type: AddAccountType;
  title: TextKey;
  description: TextKey;
  iconName: IconName;
  testID: string;
}

/**
 * The cards appear in this order. An entry added here gets a card without further changes to the
 * menu, but its type must be one that `createAccount` can handle.
 */
const WAYS: readonly Way[] = [
  {
    type: 'create',
    title: 'addAccount.init.createTitle',
    description: 'addAccount.init.createDescription',
    iconName: 'participate',
    testID: 'add-account-create-label',
  },
  {
    type: 'restore',
    title: 'addAccount.init.restoreTitle',
    description: 'addAccount.init.restoreDescription',
    iconName: 'history',
    testID: 'add-account-restore-label',
  },
  {
    type: 'import',
    title: 'addAccount.init.privateKeyTitle',
    description: 'addAccount.init.privateKeyDescription',
    iconName: 'request',
    testID: 'add-account-import-label',
  },
  {
    type: 'watch',
    title: 'addAccount.init.watchModeTitle',
    description: 'addAccount.init.watchModeDescription',
    iconName: 'visible',
    testID: 'add-account-watch-mode-label',
  },
];

/**
 * Pressing a card adds no account yet. It only opens the next screen with the card's type, for
 * example `{ type: 'watch' }` for the last one.
 */
export default function AddAccountMenu({ goBack }: ScreenProps) {
  return (
    <Container testID="add-account-content">
      <NavigationHeader title={t('addAccount.init.title')} onBack={goBack} />
      <ScrollView contentContainerStyle={styles.content}>
        <Text light size="average" style={styles.description}>
          {t('addAccount.init.description')}
        </Text>
        {WAYS.map((way) => (
          <AddAccountOptionCard key={way.type} {...way} onPress={() => open('createAccount', { type: way.type })} />
        ))}
        <View style={styles.information}>
          <InfoBalloon text={t('addAccount.init.information')} />
        </View>
      </ScrollView>
    </Container>
  );
}

/**
 * Draws one entry as a row that can be pressed as a whole. The entry's `type` is also passed in
 * but isn't needed here, because `onPress` already contains it.
 */
function AddAccountOptionCard({ title, description, iconName, testID, onPress }: Way & { onPress: () => void }) {
  // The color depends on the theme, so it is read on each render and can't be part of the constant
  // styles below.
  const { secondaryBackground: backgroundColor } = useTheme().common;
  return (
    <Touchable testID={testID} onPress={onPress} style={[styles.card, { backgroundColor }]}>
      <Gradient start={{ x: 0, y: 1 }} end={{ x: 0, y: 0 }} style={styles.strip} />
      <View style={styles.icon}>
        <CVIcon name={iconName} size={25} />
      </View>
      <View style={styles.texts}>
        <Text size="smaller">{t(title)}</Text>
        <Text font="regular" size="tiny" lineHeight={16} color="common.quietText">
          {t(description)}
        </Text>
      </View>
    </Touchable>
  );
}

/**
 * The card's 96 is a minimum, so long translations make it taller. The strip stretches to that
 * height although the row centers its children, and `overflow: 'hidden'` cuts the strip off at the
 * rounded corners. `flex: 1` gives the texts the width that the strip and the icon leave, so they
 * wrap inside the card.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, gap: 8, padding: 16 },
  description: { marginBottom: 24 },
  card: { minHeight: 96, flexDirection: 'row', alignItems: 'center', borderRadius: 8, overflow: 'hidden' },
  strip: { width: 4, alignSelf: 'stretch' },
  icon: { width: 64, alignItems: 'center' },
  texts: { flex: 1, gap: 8, paddingVertical: 16, paddingRight: 16 },
  information: { marginTop: 24 },
});
