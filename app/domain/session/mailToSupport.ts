import { SUPPORT_EMAIL } from '@app/api/configuration';

const subject = '%5BAppOffline%5D%20Unable%20to%20connect%20to%20Velantor';
const body =
  'Hi%2C%20%20This%20application%20is%20unable%20to%20authenticate%20login%20credentials%20properly%20due%20to%20it%20being%20offline%2C%20possibly%20indicating%20a%20DNS%20or%20network%20error.%20';

/** A link that opens a mail to support about a lost connection. */
export const mailToSupport = `mailto:${SUPPORT_EMAIL}?subject=${subject}&body=${body}`;
