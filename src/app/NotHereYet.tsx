/*
 * Fills the whole screen of a tab with a centred icon, chosen by the caller, above a title and a
 * quieter message.
 */
import type { IconName } from '@ui/icons/CVIcon';
import { CVIcon, Text, VerticalSpacer, View } from '@ui/kit';
import { t } from '@/i18n/translator';

/** Stands in a tab whose screen is still being built. */
export default function NotHereYet({ icon }: { icon: IconName }) {
  // Both texts are looked up on each render, so they follow the translations loaded at that
  // moment.
  return (
    <View flex={1} align="center" justify="center" background="common.background" padding={32}>
      <CVIcon name={icon} size={48} color="common.quietIcon" />
      <VerticalSpacer size="large" />
      <Text size="average" align="center">
        {t('notHereYet.title')}
      </Text>
      <VerticalSpacer size="small" />
      <Text size="smaller" align="center" color="common.quietText">
        {t('notHereYet.message')}
      </Text>
    </View>
  );
}
