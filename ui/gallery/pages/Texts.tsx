/*
 * Shows the Text component in its faces, colours and sizes, with one sample line repeated so that
 * differences stand out.
 */
import { Text } from '../../kit';
import { FontSize, type FontSizeStep } from '../../tokens';
import { Sample } from '../Sample';

const WORDS = 'Hamburgefonstiv 0123';

/**
 * The size list comes from the keys of FontSize, so a new step appears by itself. Object.keys
 * returns plain strings, hence the cast. A size of 12 would be printed as 12.0, and one line per
 * step keeps large sizes from wrapping.
 */
export const Texts = () => (
  <>
    <Sample name="Faces">
      <Text font="light">{WORDS}</Text>
      <Text font="regular">{WORDS}</Text>
      <Text>{WORDS}</Text>
      <Text weight="600">{WORDS}</Text>
      <Text font="bold">{WORDS}</Text>
      <Text montserratBold>{WORDS}</Text>
    </Sample>
    <Sample name="Colours">
      <Text>common.text</Text>
      <Text color="components.tokenItem.displayName">components.tokenItem.displayName</Text>
      <Text color="balance.dropTrigger.selectCoin">balance.dropTrigger.selectCoin</Text>
      <Text color="common.secondaryText">common.secondaryText</Text>
      <Text greyBlue>greyBlue</Text>
    </Sample>
    <Sample name="Sizes">
      {(Object.keys(FontSize) as FontSizeStep[]).map((size) => (
        <Text key={size} size={size} numberOfLines={1}>
          {`${size} ${FontSize[size].toFixed(1)}`}
        </Text>
      ))}
    </Sample>
  </>
);
