// First, or Fast Refresh does not work in a browser.
import '@expo/metro-runtime';
// Before the router, so that the disk works while the router's code is run and its first screens are built.
import './firstReads';
import 'expo-router/entry';
