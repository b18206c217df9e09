import { BasicPicker, type BasicPickerProps } from '../../picker/BasicPicker';

/** A footer's button that opens a list of choices. */
export const SidePanelFooterPickerButton = (props: BasicPickerProps) => <BasicPicker {...props} />;
