/*
 * Renders a warning about a site: an icon, three texts and one or two buttons. `isBlocked` selects
 * the wording and decides whether there is a way past the warning. The component keeps no state
 * and only passes the user's choice to its callbacks, so the caller has to act on it.
 */
import { GradientButton } from '@ui/buttons';
import { CVIcon, Text, Touchable } from '@ui/kit';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTerms, useTheme } from '../base/contexts';

interface Props {
  /** True if the site is blocked for everybody. False if the user may open it in spite of the warning. */
  isBlocked: boolean;
  onRemove: () => void;
  /**
   * Can't be called while `isBlocked` is true, because its button isn't rendered then.
   */
  onContinue: () => void;
}

export function RiskPage({ isBlocked, onRemove, onContinue }: Props) {
  const { get } = useTerms();
  const { browser } = useTheme().theme;
  // Prefix of the keys for title, subtitle and description, so a blocked site gets
  // `browser.blockedModal.title`. Colours and button texts come from `browser.highRiskModal` in
  // both cases, so a change there affects both variants.
  const texts = isBlocked ? 'browser.blockedModal' : 'browser.highRiskModal';
  return (
    <ScrollView style={{ backgroundColor: browser.highRiskModal.background }} contentContainerStyle={styles.page}>
      <CVIcon name="error" size={64} color={browser.sign.details.highRisk.background} />
      <Text role="heading" size="medium" weight="bold" align="center" color="browser.highRiskModal.text">
        {get(`${texts}.title`)}
      </Text>
      <Text size="small" align="center" color="browser.highRiskModal.text">
        {get(`${texts}.subtitle`)}
      </Text>
      <Text size="xsmall" align="center" lineHeight={18} color="browser.highRiskModal.secondaryText">
        {get(`${texts}.description`)}
      </Text>
      <View style={styles.actions}>
        <GradientButton
          text={get('browser.highRiskModal.takeMeOut')}
          onPress={onRemove}
          testID="browser-risk-remove-btn"
        />
        {!isBlocked && (
          <Touchable onPress={onContinue} testID="browser-risk-continue-btn" style={styles.link}>
            <Text size="smaller" weight="bold" align="center" color="browser.highRiskModal.text">
              {get('browser.highRiskModal.continue')}
            </Text>
          </Touchable>
        )}
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 32 },
  actions: { minWidth: 260, marginTop: 16, gap: 8 },
  link: { padding: 12 },
});
