/** "05.03" for 2026-03-05. What is no whole date stays as it is. */
export const shortDate = (ymd: string) => (ymd.length < 10 ? ymd : `${ymd.slice(8, 10)}.${ymd.slice(5, 7)}`);
