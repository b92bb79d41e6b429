import { Circle } from 'react-native-svg';

interface RingArcProps {
  center: number;
  radius: number;
  width: number;
  /** From 0 to 1. */
  share: number;
  stroke: string;
}

/** The filled part of a ring in a square drawing, clockwise from twelve o'clock. */
export function RingArc({ center, radius, width, share, stroke }: RingArcProps) {
  // Round ends would leave a dot on an empty ring.
  if (share <= 0) return null;
  const circumference = 2 * Math.PI * radius;
  return (
    <Circle
      cx={center}
      cy={center}
      r={radius}
      fill="none"
      stroke={stroke}
      strokeWidth={width}
      strokeLinecap="round"
      strokeDasharray={[circumference, circumference]}
      strokeDashoffset={circumference * (1 - share)}
      transform={`rotate(-90 ${center} ${center})`}
    />
  );
}
