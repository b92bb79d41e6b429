/** The trainer's own workouts without a date and a ward. */
export function NativeTemplateLibrary(_props: { owner: string }) {
  return null;
}
