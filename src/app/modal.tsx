/*
 * Draws one fixed word in the centre and reads nothing from the address.
 */
import { View } from 'react-native';
import { AppText } from '@/ui/AppText';

export default function ModalRoute() {
  return (
    <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center' }}>
      <AppText>Modal</AppText>
    </View>
  );
}
