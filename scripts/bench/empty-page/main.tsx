/*
 * Shows a page with one heading, mounted through React Native's registry on the root element.
 */
import { AppRegistry, Text, View } from 'react-native';

function EmptyPage() {
  return (
    <View>
      <Text role="heading">Velantor</Text>
    </View>
  );
}

AppRegistry.registerComponent('EmptyPage', () => EmptyPage);
AppRegistry.runApplication('EmptyPage', { rootTag: document.getElementById('root') });
