import { Endpoint } from '@app/api/Endpoint';
import type { AxiosResponse } from 'axios';

/** Settings of the web service that a full synchronisation copies into the device-wide settings. */
export const StorableSettingKeys = { DaylampIntroYouTubeUrl: 'Daylamp.Intro.YouTubeUrl' } as const;
/** Settings that are asked for when they are needed. */
export const NonStorableSettingKeys = { SoloDataStreaming: 'soloDataStreaming' } as const;
export const SettingKey = { ...StorableSettingKeys, ...NonStorableSettingKeys };

export function getSettingSyncIds(): string[] {
  return Object.values(StorableSettingKeys);
}

export interface ServerSetting {
  readonly id: string;
  readonly value: unknown;
  readonly updated?: string | null;
}

export class SettingEndpoint extends Endpoint {
  readonly path = 'v1/settings';

  /** Resolves with those of the settings that the web service knows. */
  get(ids: readonly string[], signal?: AbortSignal): Promise<AxiosResponse<ServerSetting[]>> {
    return this.client.get(`${this.path}?ids=${ids.map(encodeURIComponent).join(',')}`, { camelCase: true, signal });
  }
}
