/** How the last attempt at something went. */
export enum AsyncStatus {
  None = 'none',
  Pending = 'pending',
  Success = 'success',
  Error = 'error',
}
