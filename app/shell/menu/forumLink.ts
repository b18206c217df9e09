/*
 * Builds the forum link, whose campaign parameters tell iOS from everything else, counted as
 * Android.
 */
import { FORUM_URL } from '@app/api/configuration';
import { isIOS } from '@platform/device/startFlags';

const campaign = new URLSearchParams({ utm_medium: isIOS ? 'iOS' : 'Android', utm_campaign: 'Forum' });

export const forumLink = `${FORUM_URL}/forum/?utm_source=Mobile%20App&${campaign}`;
