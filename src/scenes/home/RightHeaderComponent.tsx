/*
 * Renders the two buttons at the right of the home header, which open the `distribution` and
 * `insertAccount` screens through `open`. While `loading` is true, a sync indicator precedes them.
 * It keeps no state of its own.
 */
import { SyncButton } from '@ui/feedback';
import { ButtonHeader } from '@ui/header';
import { CVIcon, Row } from '@ui/kit';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';

export const RightHeaderComponent = ({ loading }: { loading: boolean }) => (
  <Row align="center">
    {loading && <SyncButton loading testID="home-loading-icon" />}
    <ButtonHeader
      testID="home-chart-account-icon"
      aria-label={t('distribution.title')}
      onPress={() => open('distribution')}
    >
      <CVIcon name="pie" size={22} />
    </ButtonHeader>
    <ButtonHeader
      testID="home-add-account-icon"
      aria-label={t('addAccount.init.title')}
      onPress={() => open('insertAccount')}
    >
      <CVIcon name="add" size={17} />
    </ButtonHeader>
  </Row>
);
