/*
 * Gathers the service's areas into the one list from which createService builds its tables. It
 * flattens their routes into one table, and their controls, where an area has them, into a second
 * one behind the service's own. The world control also goes through the list and merges what each
 * area's describe function tells about a member. Order counts in both tables, because checkRequest
 * stops at the first route whose method and path fit. Unless a fault answers in its place, a
 * request that fits no route here gets a 422 with "No such endpoint".
 */
import type { Area } from './frame/route';
import { accountDeletionArea } from './routes/accountDeletion';
import { appVersionArea } from './routes/appVersion';
import { attributionArea } from './routes/attribution';
import { bodyPhotosArea } from './routes/bodyPhotos';
import { coachingAreas } from './routes/coaching/areas';
import { connectionsArea } from './routes/connections/connections';
import { referralsArea } from './routes/connections/referrals';
import { dayReviewArea } from './routes/dayReview';
import { familyControlsArea } from './routes/family/controls';
import { familyEditsArea } from './routes/family/edits';
import { familyGroupArea } from './routes/family/group';
import { familyPatchesArea } from './routes/family/patches';
import { familyWeeksArea } from './routes/family/weeks';
import { foodInsightsArea } from './routes/foodInsights';
import { foodLibraryArea } from './routes/foodLibrary';
import { foodLogArea } from './routes/foodLog';
import { foodReplacementArea } from './routes/foodReplacement';
import { foodSearchArea } from './routes/foodSearch';
import { inAppNoticesArea } from './routes/inAppNotices';
import { journeyArea } from './routes/journey';
import { mealItemsArea } from './routes/mealItems';
import { dishAdviceArea } from './routes/kitchen/dishAdvice';
import { recipesArea } from './routes/kitchen/recipes';
import { soupModeArea } from './routes/kitchen/soupMode';
import { membershipArea } from './routes/membership';
import { noticesArea } from './routes/notices';
import { offerControlsArea } from './routes/offerControls';
import { personalDiaryArea } from './routes/personalDiary';
import { planArea } from './routes/plan';
import { planPatchesArea } from './routes/planPatches';
import { profileArea } from './routes/profile';
import { progressArea } from './routes/progress';
import { pushArea } from './routes/push';
import { allocationArea } from './routes/shopping/allocation';
import { inventoryArea } from './routes/shopping/inventory';
import { shoppingListsArea } from './routes/shopping/lists';
import { purchasesArea } from './routes/shopping/purchases';
import { signInArea } from './routes/signIn';
import { strengthArea } from './routes/strength';
import { deliveryAddressesArea } from './routes/supply/addresses';
import { bankArea } from './routes/supply/bank';
import { supplyCartArea } from './routes/supply/cart';
import { supplyCatalogueArea } from './routes/supply/catalogue';
import { supplyDeliveryArea } from './routes/supply/delivery';
import { supplyDirectoriesArea } from './routes/supply/directories';
import { supplyEnrollmentsArea } from './routes/supply/enrollments';
import { supplyMapAssetsArea } from './routes/supply/mapAssets';
import { supplyPaymentsArea } from './routes/supply/payments';
import { tipsArea } from './routes/tips';
import { trainingArea } from './routes/training';
import { trainingInsightsArea } from './routes/trainingInsights';
import { weeklyCheckinArea } from './routes/weeklyCheckin';

/**
 * An import alone does nothing: an area takes effect by standing in this list. Where two patterns
 * fit the same request, the earlier area wins. A route /x/:id placed in front would take /x/today
 * with "today" as its id, and a later route for /x/today would never be reached. Descriptions are
 * merged in the same order, so for a key that two areas share the later value stays. The coaching
 * areas come as a list of their own, hence the spread, and their routes are tried last.
 */
export const areas: Area[] = [
  signInArea,
  profileArea,
  planArea,
  planPatchesArea,
  mealItemsArea,
  offerControlsArea,
  trainingArea,
  trainingInsightsArea,
  foodReplacementArea,
  strengthArea,
  appVersionArea,
  pushArea,
  noticesArea,
  inAppNoticesArea,
  membershipArea,
  journeyArea,
  attributionArea,
  accountDeletionArea,
  foodLogArea,
  personalDiaryArea,
  tipsArea,
  connectionsArea,
  referralsArea,
  supplyCatalogueArea,
  supplyDeliveryArea,
  supplyDirectoriesArea,
  supplyEnrollmentsArea,
  supplyMapAssetsArea,
  deliveryAddressesArea,
  supplyPaymentsArea,
  supplyCartArea,
  bankArea,
  foodSearchArea,
  foodInsightsArea,
  foodLibraryArea,
  recipesArea,
  dishAdviceArea,
  soupModeArea,
  dayReviewArea,
  progressArea,
  weeklyCheckinArea,
  bodyPhotosArea,
  familyGroupArea,
  familyWeeksArea,
  familyEditsArea,
  familyPatchesArea,
  familyControlsArea,
  shoppingListsArea,
  purchasesArea,
  inventoryArea,
  allocationArea,
  ...coachingAreas,
];
