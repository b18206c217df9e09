import Button, { type ButtonProps } from '../../buttons/Button';
import { testIdParser } from './labelParsers';

export function SidePanelFooterButton(props: ButtonProps) {
  const name = props.text || props.icon;
  const testID = `${name ? testIdParser(name) : 'sidePanel'}FooterButton`;
  return <Button {...props} size="small" testID={testID} />;
}

export function SidePanelFooterIconButton(props: ButtonProps) {
  return <Button {...props} size="small" isSquare testID={`${props.icon ?? ''}FooterButton`} />;
}
