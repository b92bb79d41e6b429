import type { Href } from 'expo-router';
import type { ComponentType, ReactNode } from 'react';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { type Loader, useLoadedLater } from '@/ui/useLoadedLater';

type PropsOf<Export> = Export extends (props: infer Props) => ReactNode ? Props & object : never;

interface Header {
  /** The screen's own title, so that nothing jumps when it arrives. */
  title?: string;
  /** Where the arrow leads when nothing lies behind. A tab with a button of its own has no arrow. */
  back?: Href;
}

/**
 * How a route gets its screen: the component exported as `name`, whose code is loaded when it is first shown.
 * Until then its header stands over a spinner, or over a way to try again. Call it outside of components.
 */
export function lazyScreen<Module extends object, Name extends keyof Module>(
  load: Loader<Module>,
  name: Name,
  { title, back }: Header = {},
) {
  return function LazyScreen(props: PropsOf<Module[Name]>) {
    const { loaded, failed, retry } = useLoadedLater(load);
    const Loaded = loaded?.[name] as ComponentType<typeof props> | undefined;
    if (Loaded) return <Loaded {...props} />;
    return (
      <Screen title={title} onBack={back && (() => goBack(back))}>
        {failed ? (
          <LoadFailure title="Не удалось открыть экран" text="Проверьте подключение." onRetry={retry} />
        ) : (
          <Loading text="Открываю…" />
        )}
      </Screen>
    );
  };
}
