import { Text } from 'react-native';

export default function EntryRoute() {
  return <Text style={{ color: '#F8F8F6' }}>Velmolab</Text>;
}
