import { SyncButton } from '@ui/feedback';
import { ButtonHeader } from '@ui/header';
import { CVIcon, Row } from '@ui/kit';
import { t } from '@/i18n/translator';

interface Props {
  loading: boolean;
  /** A button stands here once there is a screen for it to open. */
  openDistributionModal?: () => void;
  openInsertAccount?: () => void;
}

export const RightHeaderComponent = ({ loading, openDistributionModal, openInsertAccount }: Props) => (
  <Row align="center">
    {loading && <SyncButton loading testID="home-loading-icon" />}
    {openDistributionModal && (
      <ButtonHeader
        testID="home-chart-account-icon"
        aria-label={t('distribution.title')}
        onPress={openDistributionModal}
      >
        <CVIcon name="pie" size={22} />
      </ButtonHeader>
    )}
    {openInsertAccount && (
      <ButtonHeader testID="home-add-account-icon" aria-label={t('addAccount.init.title')} onPress={openInsertAccount}>
        <CVIcon name="add" size={17} />
      </ButtonHeader>
    )}
  </Row>
);
