/** The gates over which one side hands a value to another when either may start first. */
export enum KnownBusValues {
  LoggingMessageBusToEmbeddedService = 'LoggingMessageBusToEmbeddedService',
  WebSocketPort = 'WebSocketPort',
  SystemInfo = 'SystemInfo',
  RaygunCustomData = 'RaygunCustomData',
  LogRocketSessionUrl = 'LogRocketSessionUrl',
  RaygunMemberCustomDataFromMainRenderer = 'RaygunMemberCustomDataFromMainRenderer',
}
