/*
 * Joins the profile's stores to its screen: it subscribes to the form and to saving, derives a
 * summary, and gives eight panels their values and handlers. Edits from the panels go back through
 * `edit`, and the new state comes round through the subscription. What is open or focused is kept
 * apart from the form, in the hook that also provides `view`. Two effects answer to the tab's
 * focus: one refreshes the strength goal status, the other handles a request to register.
 */
import { router, useIsFocused, useNavigation } from 'expo-router';
import { useEffect, useSyncExternalStore } from 'react';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { EXPERIENCES, RETURNING_OPTIONS } from '../form/choices';
import { AccountPanel } from '../panels/AccountPanel';
import { BodyParameters } from '../panels/BodyParameters';
import { DietaryPanel } from '../panels/DietaryPanel';
import { GoalPanel } from '../panels/GoalPanel';
import { IdentityPanel } from '../panels/IdentityPanel';
import { MealsPanel } from '../panels/MealsPanel';
import { SystemPanel } from '../panels/SystemPanel';
import { TrainingPanel } from '../panels/TrainingPanel';
import { isSaved } from '../state/createFormStore';
import type { PanelId } from './panelTitles';
import { IntroDialog, SavedDialog } from './ProfileDialogs';
import { leaveProfile, ProfilePanelContent, ProfileSurface } from './ProfileSurface';
import { isIncomplete, summaryOf } from './summary';
import { useProfileStrengthEntry } from './useProfileStrengthEntry';
import { useProfileTab } from './useProfileTab';
import { useTabView } from './useTabView';

interface ProfileTabProps {
  /** "registration" opens the personal data, and so does each new `reason` for it. */
  focus: string;
  reason: string;
  /** A new value loads again. */
  reload: string;
}

export function ProfileTab({ focus, reason, reload }: ProfileTabProps) {
  // Called first, because loading needs its `view`. `view` takes commands such as `open` and
  // `focus`, while the rest holds the values and handlers that are passed down.
  const { view, panel, bodyScroll, ...shown } = useTabView();
  const { tab, refresh } = useProfileTab(view, reload);
  const { forms, access, saving, system } = tab;
  const { edit } = forms;
  // Any change in the form store renders this component again, down to a single typed key.
  // MealsPanel, for one, gets a single field and not the whole form, so its value stays equal when
  // another field is edited.
  const state = useSyncExternalStore(forms.subscribe, forms.get);
  const isSaving = useSyncExternalStore(saving.subscribe, saving.get);
  const { strengthGoalConfigured, refreshStrengthGoalStatus, openStrengthSettings } =
    useProfileStrengthEntry();
  const navigation = useNavigation<{ setParams(params: object): void }>();
  const focused = useIsFocused();
  // `form` holds the values that `edit` changes. Beside it the state may carry a start weight,
  // which the body panel shows in place of `form.weight` unless it is empty or zero.
  const { form, stage, userId, standing } = state;
  // A status that is neither true nor false counts as no goal here, but GoalPanel is told that the
  // goal is lacking only on an explicit false. So an undecided status neither claims a goal nor
  // reports one missing.
  const summary = summaryOf(state, strengthGoalConfigured === true);
  const { lactoseFree, glutenFree, noPork, vegetarian, allergies } = form;
  // Just these five fields, so that what DietaryPanel gets doesn't depend on the rest of the form,
  // such as the height.
  const restrictions = { lactoseFree, glutenFree, noPork, vegetarian, allergies };
  const isRegistering = focus === 'registration';

  useEffect(() => {
    // Runs on each return to the tab, since the goal may have been changed on another screen.
    // `userId` and `reload` aren't used inside: they are listed to ask again after a sign-in, a
    // sign-out or a requested reload.
    if (focused) void refreshStrengthGoalStatus();
  }, [focused, userId, reload, refreshStrengthGoalStatus]);

  useEffect(() => {
    // `panel` is not among the dependencies, so closing the personal data by hand doesn't open it
    // again at once. A new `reason` does, even if the tab has kept its focus.
    if (!isRegistering) return;
    if (focused) view.open('identity');
    // The tab keeps its address, and the same request has to work a second time.
    else navigation.setParams({ focus: undefined, reason: undefined });
  }, [isRegistering, reason, focused, view, navigation]);

  function open(id: PanelId | null) {
    // Null goes through here as well and closes the panel.
    view.open(id);
    // A guest lands in the field that is needed next: the code if one has been sent, otherwise the
    // email. The status is read at the moment of the press and not subscribed to, so it is current
    // without rendering the tab for each change.
    if (id === 'account' && !userId) view.focus(access.get().status === 'code_sent' ? 'code' : 'email');
  }

  // Made outside the condition below: inside it, the compiler would redraw every panel for each key.
  const surface = (
    <ProfileSurface
      summary={summary}
      panel={panel}
      onOpen={open}
      refresh={refresh}
      outdated={stage === 'loaded' && state.isOutdated}
      saved={isSaved(state)}
      saving={isSaving}
      onSave={() => void saving.handleSave()}
    >
      <ProfilePanelContent id="account">
        <AccountPanel
          access={access}
          loggedIn={Boolean(userId)}
          email={state.email}
          field={shown.accountField}
        />
      </ProfilePanelContent>
      <ProfilePanelContent id="identity">
        <IdentityPanel
          state={state}
          access={access}
          isRegistering={isRegistering}
          unfolded={shown.isPersonalUnfolded}
          onUnfold={shown.setPersonalUnfolded}
          field={shown.personalField}
          onEdit={edit}
          onSignIn={() => open('account')}
          onApplied={tab.loadProfileTab}
        />
      </ProfilePanelContent>
      <ProfilePanelContent id="goal">
        <GoalPanel
          goal={form.goal}
          lacksStrengthGoal={strengthGoalConfigured === false}
          onEdit={edit}
          onStrength={openStrengthSettings}
        />
      </ProfilePanelContent>
      <ProfilePanelContent id="body" scrollRef={bodyScroll}>
        <BodyParameters
          gender={form.gender}
          age={form.age}
          height={form.height}
          weight={state.startWeight || form.weight}
          experience={form.experience}
          returning={form.returning}
          locked={state.lockedFields.includes('weight')}
          field={shown.bodyField}
          experiences={EXPERIENCES}
          returningOptions={RETURNING_OPTIONS}
          onGenderLayout={shown.onGenderLayout}
          onGender={(gender) => edit({ gender })}
          onHeight={(height) => edit({ height })}
          onWeight={(weight) => edit({ weight })}
          onExperience={(experience) => edit({ experience })}
          onReturning={(returning) => edit({ returning })}
          onMeasurements={() => router.push('/screens/BodyInputScreen')}
        />
      </ProfilePanelContent>
      <ProfilePanelContent id="meals">
        <MealsPanel mealsPerDay={form.mealsPerDay} onEdit={edit} />
      </ProfilePanelContent>
      <ProfilePanelContent id="training">
        <TrainingPanel
          summary={summary.training}
          equipmentMode={form.equipmentMode}
          days={form.trainingDaysPref}
          planStartYmd={state.planStartYmd}
          hasStrengthGoal={strengthGoalConfigured === true}
          onEdit={edit}
          onStrength={openStrengthSettings}
        />
      </ProfilePanelContent>
      <ProfilePanelContent id="dietary">
        <DietaryPanel restrictions={restrictions} onEdit={edit} onReset={saving.resetDietary} />
      </ProfilePanelContent>
      <ProfilePanelContent id="system">
        <SystemPanel
          allowDatasetUse={form.allowDatasetUse}
          allowRawPhotos={form.allowRawPhotos}
          standing={standing}
          system={system}
          onEdit={edit}
        />
      </ProfilePanelContent>
    </ProfileSurface>
  );

  // Only the screen is swapped while the stage is 'blank'. The dialogs stay mounted beside it, so
  // IntroDialog doesn't forget that it was dismissed when the stage changes. Whether the profile
  // is incomplete is judged by the form as it stands, with unsaved edits, so filling the fields in
  // can end the need for the dialog before anything is saved.
  return (
    <>
      {stage === 'blank' ? (
        <Screen title="Профиль" onBack={leaveProfile}>
          <Loading text="Загрузка…" />
        </Screen>
      ) : (
        surface
      )}
      {/* Not over a panel: a field that is emptied to be typed anew would bring it up under the finger. */}
      <IntroDialog due={stage === 'loaded' && !panel && !shown.isSavedShown && isIncomplete(form)} />
      <SavedDialog open={shown.isSavedShown} onClose={() => shown.setSavedShown(false)} />
    </>
  );
}
