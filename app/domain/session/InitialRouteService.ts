/*
 * Chooses the root screen from the sign-in, the onboarding status, the settings and the stored
 * rides, and fits launch links into that choice. At the start, navigateToInitialRoute loads the
 * state, picks a route and lets a pending link replace or cover it. Links that arrive later are
 * either kept as pending or followed once no ride or layer is in the way. A sign-out drops the
 * link that waits for a free screen and leads to the login.
 */
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { LaunchLinksType } from '@app/core/system/platformTokens';
import { TEST_IDS } from '@app/core/training/workoutIds';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { reaction, when } from 'mobx';
import { MemberService } from '../member/MemberService';
import { Roles } from '../member/Roles';
import { RidesUnderWay } from '../rides/RidesUnderWay';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { HowWouldYouLikeToTrain } from '../settings/MemberSettings';
import { type InitialRoute, IRouteNavigatorType, IsScreenCoveredType } from './IRouteNavigator';
import { LoginService } from './LoginService';
import { type LaunchLinkMatch, matchLaunchLink, routeOfLink } from './matchLaunchLink';
import { OnboardingService } from './OnboardingService';

/** Flows that a link must not interrupt: it is followed when they have ended. */
const UNINTERRUPTED: readonly InitialRoute[] = ['getting-started', 'onboarding', 'web-account-onboarding-flow'];

/**
 * Takes the member first and then one value for each test workout: with three ids the list becomes
 * (?, ?, ?) and the statement needs four values. Rides without a workout do not count.
 */
const REAL_RIDE = `
  SELECT 1 FROM CyclingActivity JOIN Activity ON Activity.id = CyclingActivity.id
  WHERE Activity.memberId = ? AND workoutId IS NOT NULL AND workoutId NOT IN (${TEST_IDS.map(() => '?').join(', ')})
  LIMIT 1`;

/** Decides which screen a rider sees first, and follows the links that open the application at another. */
export class InitialRouteService {
  static readonly singleton = true;

  private pendingLink: string | null = null;
  private hasReadInitialLink = false;
  /**
   * Cancels the link that waits for a free screen. It starts as an empty function, so callers need
   * not check whether a link is waiting.
   */
  private forgetLink: () => void = () => undefined;

  constructor(
    private readonly loginService: Pick<LoginService, 'isLoggedIn'> = inject(LoginService),
    private readonly onboarding = inject(OnboardingService),
    private readonly members = inject(MemberService),
    private readonly navigation = inject(IRouteNavigatorType),
    private readonly isScreenCovered = inject(IsScreenCoveredType),
    private readonly ridesUnderWay = inject(RidesUnderWay),
    private readonly connection = inject(IDbConnectionType),
    private readonly links = inject(LaunchLinksType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'InitialRouteService'),
  ) {
    this.links.addListener((url) => this.handleDeepLink({ url }));
    // This also covers a sign-out that the web service has caused by refusing the credentials.
    reaction(
      () => this.loginService.isLoggedIn,
      (isLoggedIn) => {
        if (isLoggedIn) return;
        this.forgetLink();
        this.navigation.navigateToRootRoute('login');
      },
    );
  }

  async load(): Promise<void> {
    if (!this.loginService.isLoggedIn) return;
    // Read once, and only after a sign-in, because load can run again and would otherwise bring
    // back a link already followed. Without an initial link, one that the listener has stored is
    // kept.
    if (!this.hasReadInitialLink) this.pendingLink = this.links.getInitialLink() ?? this.pendingLink;
    this.hasReadInitialLink = true;
    // Both must end before getInitialRoute, which reads the onboarding status and the settings
    // synchronously.
    await Promise.all([this.onboarding.calculateOnboardingStatus(), this.members.memberSettingService.reload()]);
  }

  async navigateToInitialRoute(): Promise<void> {
    await this.load();
    // The route is worked out even when a link is pending, since it decides whether the link may
    // be followed and which screen lies under a workout.
    const route = await this.getInitialRoute();
    if (!this.followPendingLink(route)) this.navigation.navigateToRootRoute(route);
  }

  /**
   * A link waits for the sign-in and the end of the onboarding, which then lead to it. It also waits while the rider is
   * in a ride, or has a panel open. Any website can open one.
   */
  handleDeepLink({ url }: { readonly url: string }): void {
    if (!this.loginService.isLoggedIn || this.onboarding.onboardingStatus !== 'complete') {
      this.pendingLink = url;
      return;
    }
    const match = matchLaunchLink(url);
    // This returns before forgetLink, so a link that matches nothing does not displace one that is
    // waiting.
    if (!match) return this.logUnmatched(url);
    this.forgetLink();
    // Runs at once if the screen is free, otherwise a single time when it becomes free. A newer
    // link cancels the older one, so the last one wins.
    this.forgetLink = when(
      () => !this.ridesUnderWay.isAny && !this.isScreenCovered(),
      () => this.follow(match),
    );
  }

  async getInitialRoute(): Promise<InitialRoute> {
    if (!this.loginService.isLoggedIn) return 'login';
    const { onboardingStatus } = this.onboarding;
    if (onboardingStatus === 'web-account-onboarding') return 'web-account-onboarding-flow';
    if (onboardingStatus === 'sync-onboarding') return 'onboarding';

    const settings = this.members.memberSettingService;
    const prefersQuickWorkouts =
      settings.value(MemberSettingKey.HowWouldYouLikeToTrain) === HowWouldYouLikeToTrain.Ondeck;
    const isGettingStarted = settings.value(MemberSettingKey.ShowOnboardingNotification);
    // The database is not asked in this case. A rider who prefers quick workouts gets 'ondeck',
    // any other 'getting-started'.
    if (isGettingStarted) return prefersQuickWorkouts ? 'ondeck' : 'getting-started';
    return (await this.isNewRider()) ? 'ondeck' : 'career';
  }

  private async isNewRider(): Promise<boolean> {
    if (this.members.memberSettingService.value(MemberSettingKey.HasInternalActivity)) return false;
    if (this.members.roles.has(Roles.AutomatedTestAgent)) return false;
    // The order of the values must follow the placeholders. The statement yields one row at most,
    // and none means a new rider.
    const rides = await this.connection.readStatement(REAL_RIDE, [this.members.memberId, ...TEST_IDS]);
    return rides.length === 0;
  }

  private follow(link: LaunchLinkMatch): void {
    if (link.isTopLevel) this.navigation.navigateToRootRoute(link.route);
    else this.navigation.navigate(link.route, link.params);
  }

  private logUnmatched(link: string): void {
    this.logger.log('unable to find route match for url', routeOfLink(link));
  }

  private followPendingLink(below: InitialRoute): boolean {
    const link = this.pendingLink;
    // A link held back here stays pending, so a later navigateToInitialRoute can follow it. The
    // sign-in is checked again because the rider may have signed out while the route was being
    // worked out.
    if (!link || !this.loginService.isLoggedIn || UNINTERRUPTED.includes(below)) return false;
    const match = matchLaunchLink(link);
    if (!match) {
      this.logUnmatched(link);
      return false;
    }
    this.pendingLink = null;
    // A workout is opened over the chosen route: with 'career' below, the stack is career and then
    // the player, and index 1 shows the player.
    if (match.isTopLevel) this.navigation.navigateToRootRoute(match.route);
    else
      this.navigation.resetNavigationState({
        index: 1,
        routes: [{ name: below }, { name: match.route, params: match.params }],
      });
    return true;
  }
}
