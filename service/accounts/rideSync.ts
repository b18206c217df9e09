/*
 * Lists the outside services that a rider is connected to and disconnects one on request, by
 * taking its name out of the member's `ConnectedProviders`.
 */
import { IntegrationTokenType } from '@app/core/enumerations';
import { integerText, matching } from '../server/input';
import { found, NO_CONTENT, type Resource } from '../server/Resource';

const readChoice = matching(/^(keep|delete)$/, '"keep" or "delete"');

/** This service imports nothing from outside services, so there is never any data to delete with a connection. */
export const rideSyncResources: readonly Resource[] = [
  {
    path: 'api/ride-sync',
    get: ({ accounts, memberId }) => {
      const { ConnectedProviders } = accounts.members.get(memberId)!;
      return { body: { ConnectedProviders, MustAcceptGarminDisclaimer: false } };
    },
  },
  {
    path: 'api/ride-sync/:provider/disconnect',
    post: ({ accounts, memberId, parameters, query }) => {
      readChoice(query.get('dataDispositionChoice'), 'dataDispositionChoice');
      // A numeric enum maps each number back to its name, and the member holds names. A number
      // that the enum lacks gives undefined, which `found` refuses.
      const name = found(IntegrationTokenType[integerText(parameters.provider, 'provider')], 'outside service');
      const { ConnectedProviders } = accounts.members.get(memberId)!;
      // Disconnecting a service that is not in the list leaves the list as it is.
      accounts.update(memberId, { ConnectedProviders: ConnectedProviders.filter((each) => each !== name) });
      return NO_CONTENT;
    },
  },
];
