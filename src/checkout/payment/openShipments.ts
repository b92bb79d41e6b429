import { router } from 'expo-router';

/**
 * Takes the place of an order that has been paid. A `replace` into another tab would leave the order in its own, where
 * the way back leads to «Оплатить».
 */
export function openShipments() {
  router.dismissTo('/(tabs)/supply');
  router.navigate('/(tabs)/more/delivery');
}
