/**
 * Draws the alerts and action sheets that are opened through `@/platform/dialogs`. The app renders one `DialogHost`,
 * above everything else.
 */
import { useState, useSyncExternalStore } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import {
  answerDialog,
  currentDialog,
  type DialogButton,
  dismissDialog,
  type PendingDialog,
  subscribeDialogs,
} from '@/platform/dialogs';
import { Modal } from '@/platform/navigation/Modal';
import { CVIcon, Divisory, Text, Touchable } from '../kit';
import { type Color, useTheme } from '../theme';
import { Colors, ScreenSize } from '../tokens';
import { Backdrop } from './Backdrop';

/**
 * Works with two values: the dialog that is open according to the store, and the copy being drawn.
 * Closing makes the first one null, which sets `visible` to false, while the copy keeps title and
 * buttons on screen during the fade. `onDismiss` then clears the copy and the modal is unmounted.
 */
export function DialogHost() {
  const dialog = useSyncExternalStore(subscribeDialogs, currentDialog);
  // The dialog being drawn. Stays set after the dialog was closed, until the fade-out has ended.
  const [drawnDialog, setDrawnDialog] = useState(dialog);
  // Setting state during rendering makes React render again at once, before anything is shown. The
  // comparison ends that loop, and the check for null keeps the closing dialog in place. If
  // `onDismiss` clears the copy while another dialog is open, this line sets it again.
  if (dialog && dialog !== drawnDialog) setDrawnDialog(dialog);

  return drawnDialog ? (
    <Modal
      aria-label={drawnDialog.title}
      visible={dialog !== null}
      transparent
      statusBarTranslucent
      animationType="fade"
      onRequestClose={() => dismissDialog(drawnDialog)}
      onDismiss={() => setDrawnDialog(null)}
    >
      <Backdrop
        onPress={() => dismissDialog(drawnDialog)}
        style={drawnDialog.kind === 'alert' ? styles.center : styles.bottom}
        windowStyle={styles.width}
      >
        {drawnDialog.kind === 'alert' ? <Alert dialog={drawnDialog} /> : <ActionSheet dialog={drawnDialog} />}
      </Backdrop>
    </Modal>
  ) : null;
}

/**
 * `cancel` and `default` share a colour; a cancel button differs by its regular instead of medium
 * font.
 */
const COLORS: Record<NonNullable<DialogButton['style']>, Color> = {
  default: 'common.text',
  cancel: 'common.text',
  destructive: 'payments.qrCodePayment.invalidAddress',
};

/**
 * Two buttons "Cancel" and "Delete" share a row, but a label of 14 characters or a third button
 * stacks them all. The labels serve as React keys, so they have to differ within one alert. The
 * answer is the button's position in `dialog.buttons`, so the order must not be changed while
 * drawing.
 */
function Alert({ dialog }: { dialog: PendingDialog & { kind: 'alert' } }) {
  const { container } = useTheme().components.explainFee;
  // Puts two buttons side by side if their labels are short, otherwise one below the other.
  const inRow = dialog.buttons.length === 2 && dialog.buttons.every(({ text }) => text.length < 14);
  return (
    <View role="alertdialog" aria-label={dialog.title} style={[styles.box, { backgroundColor: container }]}>
      <View style={styles.message}>
        <Text role="heading" size="average" align="center">
          {dialog.title}
        </Text>
        {dialog.message ? (
          <Text font="regular" size="smaller" align="center" lineHeight={21} marginTop="small">
            {dialog.message}
          </Text>
        ) : null}
      </View>
      <Divisory borderColor="common.divisoryThree" />
      <View style={inRow && styles.row}>
        {dialog.buttons.map(({ text, style = 'default' }, index) => (
          <Touchable
            key={text}
            style={[styles.button, inRow && styles.half]}
            onPress={() => answerDialog(dialog, index)}
          >
            <Text align="center" font={style === 'cancel' ? 'regular' : 'medium'} color={COLORS[style]}>
              {text}
            </Text>
          </Touchable>
        ))}
      </View>
    </View>
  );
}

/**
 * Narrows the union to action sheets, which gives access to `options` and the index fields.
 */
type Sheet = PendingDialog & { kind: 'actionSheet' };

/**
 * With the options "Edit", "Delete", "Cancel" and `cancelIndex` 2, the list draws rows 0 and 1,
 * renders nothing for row 2, and the last `Choice` draws it below the line. The options aren't
 * filtered beforehand, because each index has to remain the position in `dialog.options` that
 * `answerDialog` receives. The option texts are the list's keys and have to be unique.
 */
function ActionSheet({ dialog }: { dialog: Sheet }) {
  const { container } = useTheme().components.explainFee;
  return (
    <View style={[styles.box, { backgroundColor: container }]}>
      {dialog.title ? (
        <Text font="regular" size="smaller" align="center" color="balance.dropTrigger.selectCoin" padding={16}>
          {dialog.title}
        </Text>
      ) : null}
      {/* The cancel option is outside the list, so that it stays visible however long the list is. */}
      <FlatList
        data={dialog.options}
        keyExtractor={(option) => option}
        initialNumToRender={16}
        renderItem={({ index }) => (index === dialog.cancelIndex ? null : <Choice dialog={dialog} index={index} />)}
        style={styles.options}
      />
      <Divisory borderColor="common.divisoryThree" />
      <Choice dialog={dialog} index={dialog.cancelIndex} />
    </View>
  );
}

/**
 * Draws one option, in the list as well as below it. If `selectedIndex` or `destructiveIndex` is
 * undefined, it matches no row, so nothing is ticked or coloured as destructive.
 */
const Choice = ({ dialog, index }: { dialog: Sheet; index: number }) => (
  <Touchable
    {...(index === dialog.selectedIndex && { 'aria-pressed': true, accessibilityState: { selected: true } })}
    style={styles.button}
    onPress={() => answerDialog(dialog, index)}
  >
    <Text
      align="center"
      font={index === dialog.cancelIndex ? 'regular' : 'medium'}
      color={COLORS[index === dialog.destructiveIndex ? 'destructive' : 'default']}
    >
      {dialog.options[index]}
    </Text>
    {index === dialog.selectedIndex && (
      <View style={styles.check}>
        <CVIcon name="check" size={18} color={Colors.gradientPink} />
      </View>
    )}
  </Touchable>
);

/**
 * Minimum height of a row, and the unit of `LIST_HEIGHT`. On a screen 800 high, 480 / 52 rounds
 * down to 9 rows, minus a half is 8.5, which gives 442. Rows that grow taller than this move the
 * cut away from the middle of a row.
 */
const ROW = 52;
/**
 * Maximum height of the list of options. Cuts the last visible row in half, so that users notice that they can scroll.
 */
const LIST_HEIGHT = (Math.floor((0.6 * ScreenSize.height) / ROW) - 0.5) * ROW;

/**
 * `overflow: 'hidden'` clips the rows to the rounded corners of the box. `flexGrow: 0` keeps a
 * short list as high as its rows, and the tick is positioned absolutely so that it doesn't shift
 * the centred label.
 */
const styles = StyleSheet.create({
  center: { justifyContent: 'center' },
  bottom: { justifyContent: 'flex-end', paddingBottom: 16 },
  width: { width: Math.min(0.9 * ScreenSize.width, 360) },
  box: { borderRadius: 12, overflow: 'hidden' },
  message: { padding: 24 },
  options: { flexGrow: 0, maxHeight: LIST_HEIGHT },
  row: { flexDirection: 'row' },
  button: { minHeight: ROW, paddingHorizontal: 16, justifyContent: 'center' },
  check: { position: 'absolute', right: 20 },
  half: { flex: 1 },
});
