import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { getOrCreateDeviceId } from '@/lib/profile/deviceId';

export default function EntryRoute() {
  const [guestId, setGuestId] = useState('');
  useEffect(() => void getOrCreateDeviceId().then(setGuestId), []);
  return guestId ? <Text style={{ color: '#F8F8F6' }}>Velmolab</Text> : null;
}
