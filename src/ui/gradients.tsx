import { useId } from 'react';
import { Stop } from 'react-native-svg';

/** In a browser all drawings share one set of ids, so each needs its own. */
export function useGradientId(): string {
  return `gradient${useId().replace(/\W/g, '')}`;
}

export function gradientStops(...stops: [percent: number, color: string, opacity: number][]) {
  return stops.map(([percent, color, opacity]) => (
    <Stop key={percent} offset={`${percent}%`} stopColor={color} stopOpacity={opacity} />
  ));
}
