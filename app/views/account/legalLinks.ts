/*
 * Pairs the addresses of the website's legal pages with a name and a spoken label. The name stays
 * a message id for the caller to translate, while the spoken label is translated during the call.
 * So call `legalLinks` at render and don't keep its result across a language change.
 * `SupportPanel` lists the links in the order of the keys.
 */
import { WEBSITE_NAME } from '@app/api/configuration';
import type { UrlService } from '@app/api/UrlService';
import { type MessageId, messageId, tStr } from '@app/core/translation/tStr';

/**
 * Apart from `name`, the fields are named as the props of `LinkText`, so `SupportPanel` can spread
 * them onto it.
 */
export interface LegalLink {
  /** In English. */
  readonly name: MessageId;
  readonly url: string;
  readonly accessibilityLabel: string;
}

/** The website's legal pages. */
export function legalLinks(urls: UrlService): Record<'disclaimer' | 'privacy' | 'terms' | 'licenses', LegalLink> {
  // Fills the {website} placeholder; the sentence with the placeholder is the message id, so the
  // site's name stays out of the translations.
  const values = { website: WEBSITE_NAME };
  return {
    disclaimer: {
      name: messageId('Disclaimer'),
      url: urls.disclaimerUrl(),
      accessibilityLabel: tStr({
        id: 'Disclaimer. Select to view the disclaimer on {website}. This link exits the application.',
        values,
      }),
    },
    privacy: {
      name: messageId('Privacy Policy'),
      url: urls.privacyPolicyUrl(),
      accessibilityLabel: tStr({
        id: 'Privacy Policy. Select to view the privacy policy on {website}. This link exits the application.',
        values,
      }),
    },
    terms: {
      name: messageId('Terms and Conditions'),
      url: urls.termsAndConditionsUrl(),
      accessibilityLabel: tStr({
        id: 'Terms and Conditions. Select to view the terms and conditions on {website}. This link exits the application.',
        values,
      }),
    },
    licenses: {
      name: messageId('Software Licenses'),
      url: urls.licensesUrl(),
      accessibilityLabel: tStr({
        id: 'Software Licenses. Select to view the software licenses on {website}. This link exits the application.',
        values,
      }),
    },
  };
}
