// Which area may import which. What unrelated areas share goes into lib or ui instead.
module.exports = {
  /** The areas that each area builds on. Circles are refused. */
  buildsOn: {
    checkout: ['supply'],
    coaching: ['progress', 'ration'],
    dayPanels: ['kitchen', 'plan', 'ration'],
    memberPages: ['coaching', 'supply'],
    plan: ['coaching'],
    profile: ['membership'],
    shell: ['coaching'],
    supply: ['membership'],
    trainer: ['coaching'],
  },
  /** The few files or folders of an area that those who build on it may import, such as `supply: ['catalogStore.ts']`. */
  offers: {
    coaching: [
      'boundary/CoachingPlanBoundary.tsx',
      'clients',
      'commands',
      'food',
      'kit',
      'mode',
      'progress/NativePhotoReports.tsx',
      'progress/NativeWardProgress.tsx',
      'training/CoachingActivity.tsx',
      'training/NativeWorkouts.tsx',
      'training/WorkoutCards.tsx',
      'training/exerciseSummary.ts',
      'transport',
    ],
    kitchen: ['detail/detailAddress.ts', 'recipes/recipesClient.ts'],
    membership: ['application/MembershipApplicationSection.tsx'],
    plan: ['confirmedMeals.ts', 'food', 'itemMacros.ts', 'mealOrder.ts', 'profileParams.ts', 'state'],
    progress: [
      'panels/FigureTile.tsx',
      'panels/pieces.tsx',
      'photos/PhotoCard.tsx',
      'photos/PhotoGuide.tsx',
      'photos/photoAnalysis.ts',
      'photos/pickBodyPhoto.ts',
    ],
    ration: [
      'RationBuilderScreen.tsx',
      'coachedRationContext.ts',
      'diary/independentWrites.ts',
      'values/foodValues.ts',
    ],
    supply: [
      'images/supplyImages.ts',
      'item/openParams.ts',
      'item/returnParams.ts',
      'records/supplyEnrollment.ts',
      'snapshots/createSnapshotCache.ts',
      'supplyRefusal.ts',
    ],
  },
};
