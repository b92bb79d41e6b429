import { useState } from 'react';
import { Pressable, Text } from 'react-native';

export default function BlankRoute() {
  const [taps, setTaps] = useState(0);
  return (
    <Pressable role="button" onPress={() => setTaps(taps + 1)}>
      <Text>Нажатий: {taps}</Text>
    </Pressable>
  );
}
