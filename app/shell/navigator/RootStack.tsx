import { Main } from '@app/components/layout/Main';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { isIOS } from '@platform/device/startFlags';
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { DrawerLayout } from '../menu/DrawerLayout';
import { rootRoutes } from './rootRoutes';
import { RouteBoundary } from './RouteBoundary';
import { ScreenHeader } from './ScreenHeader';
import { ScreenStart } from './ScreenStart';

const Stack = createStackNavigator();

const commonOptions: StackNavigationOptions = {
  // Without the flex, a screen that fills the window grows with its content, and its footer leaves the window.
  cardStyle: { flex: 1, backgroundColor: colors.grey1 },
  header: (props) => (
    <RouteBoundary>
      <ScreenHeader {...props} />
    </RouteBoundary>
  ),
  headerMode: 'screen',
  gestureEnabled: false,
  animation: isIOS ? 'default' : 'none',
};

/** Every route of the application, inside the drawer of the main menu. */
export function RootStack() {
  useSubscribeToLanguageChanges();
  return (
    <DrawerLayout>
      <Stack.Navigator
        initialRouteName={rootRoutes[0]!.name}
        screenOptions={commonOptions}
        layout={({ state, descriptors, children }) => {
          const stack = state.routes.slice(0, state.index + 1).map(({ key }) => key);
          return (
            <>
              <ScreenStart stack={stack} title={descriptors[stack.at(-1)!]?.options.title} />
              {children}
            </>
          );
        }}
        screenLayout={({ options, children }) => (
          <RouteBoundary>
            {/* A screen that draws its own header marks its main part itself. */}
            {options.headerShown === false ? children : <Main>{children}</Main>}
          </RouteBoundary>
        )}
      >
        {rootRoutes.map(({ name, component, initialParams, options }) => (
          <Stack.Screen
            key={name}
            name={name}
            component={component}
            initialParams={initialParams}
            options={({ route }) => options(route.params ?? {})}
          />
        ))}
      </Stack.Navigator>
    </DrawerLayout>
  );
}
