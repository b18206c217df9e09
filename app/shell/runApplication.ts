import { backPress } from '@platform/back-press/BackPress';
import { connectBrowserBack } from '@platform/back-press/connectBrowserBack';
import { keepForOffline } from '@platform/offline/keepForOffline';
import { pageRoot } from '@platform/page/pageRoot';
import { configure } from 'mobx';
import { AppRegistry } from 'react-native';
import { App } from './launch/App';

const NAME = 'Velantor';

configure({ enforceActions: 'always' });
connectBrowserBack(backPress);
AppRegistry.registerComponent(NAME, () => App);
AppRegistry.runApplication(NAME, { rootTag: pageRoot() });
void keepForOffline();
