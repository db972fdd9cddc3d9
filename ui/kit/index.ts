/** The elements that screens and widgets are built from: `import { Row, Text } from '@ui/kit'`. */
export {
  Column,
  Container,
  Content,
  ContentWithBackground,
  HorizontalSpacer,
  Img,
  Row,
  SafeAreaView,
  StatusBar,
  TitleWrapper,
  VerticalSpacer,
  View,
} from './boxes';
export {
  ActivityIndicatorStyled,
  Badge,
  BadgeStatus,
  Card,
  Divisory,
  Gradient,
  Item,
  Label,
  LeftBadge,
  Tag,
  TransactionCard,
  VoteRow,
} from './cards';
export { background, borderColor, gradientColors, iconColor, textColor } from './colors';
export { DropTrigger } from './DropTrigger';
export { CVIcon, Empty, FormIcon, TokenImage } from './images';
export {
  ErrorText as Error,
  FormGroup,
  FormInput,
  FormLabel,
  InputBorderContainer,
  InputContainer,
  InputError,
  NumKey,
  NumKeyWrapper,
  NumPadWrapper,
  PickerInput,
  RevisedFormInput,
  Warning,
} from './inputs';
export {
  BorderButton,
  Button,
  ButtonRadius,
  ButtonWrapper,
  CloseButton,
  FormButton,
  LightButton,
  LoadButton,
  LoadButtonWrapper,
  PasteButton,
  PlusButton,
  Touchable,
} from './pressables';
export {
  _adjustsFontSizeToFit,
  BoldText,
  RegularText,
  SectionTitle,
  SmallRegText,
  SummaryInfo,
  Text,
  Title,
  VersionText,
} from './texts';
