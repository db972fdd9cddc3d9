/*
 * Shows a titled message in a modal box, with either the caller's own actions or a single gradient
 * button below it. The caller owns the visibility: the button and a close request both just call
 * `onPress`, and the box stays until `showModal` becomes false. `showModal` also decides whether
 * the card is mounted, so components inside `message` start with fresh state at each opening.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, View as ToolkitView } from 'react-native';
import { Modal } from '@/platform/navigation/Modal';
import { GradientButton } from '../buttons';
import { Text, View } from '../kit';
import { ScreenSize } from '../tokens';

interface Props {
  showModal: boolean;
  title?: string;
  message: ReactNode;
  /**
   * Required by the type, but not drawn when `renderActions` is given.
   */
  buttonText: string;
  /** Called by the button, the Escape key and the phone's back key. Should close the message. */
  onPress?: () => void;
  /** Shown instead of the button. */
  renderActions?: ReactNode;
}

/**
 * Computed once, when the module loads. A screen 320 wide gives 288, and one 400 wide gives 328
 * instead of 360.
 */
const WIDTH = Math.min(0.9 * ScreenSize.width, 328);
/**
 * The 64 is the box's padding of 32 on both sides, so it has to change together with `styles.box`.
 */
const INNER_WIDTH = WIDTH - 64;

/** Shows a message in a box over the screen. A press beside the box doesn't close it. */
export const AlertModal = memo(({ showModal, ...card }: Props) => (
  <Modal
    aria-label={card.title}
    visible={showModal}
    transparent
    animationType="fade"
    statusBarTranslucent
    onRequestClose={card.onPress}
  >
    {showModal && <Card {...card} />}
  </Modal>
));

/**
 * An empty title is treated like a missing one. The button appears only if `renderActions` is null
 * or undefined, so passing `false` shows neither actions nor button.
 */
const Card = ({ title, message, buttonText, onPress, renderActions }: Omit<Props, 'showModal'>) => (
  <ToolkitView style={styles.backdrop}>
    <View
      width={WIDTH}
      align="center"
      justify="space-between"
      background="components.explainFee.container"
      borderRadius={8}
      style={styles.box}
    >
      {title ? (
        <View width={INNER_WIDTH} marginBottom={16} style={styles.title}>
          <Text role="heading" size="medium" lineHeight={28} weight="600" align="center">
            {title}
          </Text>
        </View>
      ) : null}
      {message}
      {renderActions ?? (
        <GradientButton
          text={buttonText}
          onPress={onPress}
          width={INNER_WIDTH}
          marginVertical="medium"
          color="components.explainFee.button"
          textStyle={styles.buttonText}
        />
      )}
    </View>
  </ToolkitView>
);

const styles = StyleSheet.create({
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0, 0, 0, 0.6)' },
  box: { padding: 32, paddingTop: 36 },
  title: { minHeight: 28 },
  buttonText: { fontWeight: 'bold', lineHeight: 24 },
});
