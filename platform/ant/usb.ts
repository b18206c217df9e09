// As much of WebUSB as an ANT stick needs.

export interface UsbDevice {
  readonly vendorId: number;
  readonly productId: number;
  readonly configurations: readonly UsbConfiguration[];
  open(): Promise<void>;
  close(): Promise<void>;
  selectConfiguration(configurationValue: number): Promise<void>;
  claimInterface(interfaceNumber: number): Promise<void>;
  clearHalt(direction: USBDirection, endpointNumber: number): Promise<void>;
  transferIn(endpointNumber: number, length: number): Promise<USBInTransferResult>;
  transferOut(endpointNumber: number, data: Uint8Array<ArrayBuffer>): Promise<USBOutTransferResult>;
}

interface UsbConfiguration {
  readonly configurationValue: number;
  readonly interfaces: readonly { readonly alternates: readonly { readonly endpoints: readonly USBEndpoint[] }[] }[];
}

export interface Usb {
  getDevices(): Promise<UsbDevice[]>;
  requestDevice(options: USBDeviceRequestOptions): Promise<UsbDevice>;
  addEventListener(type: 'connect', listener: () => void): void;
}

/** Null in a browser without WebUSB. */
export function browserUsb(): Usb | null {
  return globalThis.navigator?.usb ?? null;
}

/** The older product 0x1004 is a serial bridge, which WebUSB cannot drive. */
const STICKS = [0x1008, 0x1009].map((productId) => ({ vendorId: 0x0fcf, productId }));

/** Opens the browser's chooser, which it allows only during a press. Null when the rider cancels. */
export async function chooseAntStick(usb: Usb): Promise<UsbDevice | null> {
  try {
    return await usb.requestDevice({ filters: STICKS });
  } catch (failure) {
    if (failure instanceof DOMException && failure.name === 'NotFoundError') return null;
    throw failure;
  }
}

/** The sticks that are plugged in and that the rider has chosen before. */
export async function knownAntSticks(usb: Usb): Promise<UsbDevice[]> {
  return (await usb.getDevices()).filter((device) =>
    STICKS.some(({ vendorId, productId }) => device.vendorId === vendorId && device.productId === productId),
  );
}
