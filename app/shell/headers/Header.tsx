/*
 * Draws the header from the options of the current screen and from two services. The navigation
 * index decides the left button: above 0 there is a screen to go back to, and at 0 the button
 * opens the main menu instead. As an observer, the header is drawn again when the observable
 * values it reads change, such as the title colour.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { Icon } from '@app/components/icons/Icon';
import { HeaderContainer } from '@app/components/side-panel/blocks/HeaderContainer';
import { HeaderIconButton } from '@app/components/side-panel/blocks/HeaderIconButton';
import { testIdParser } from '@app/components/side-panel/blocks/testIdParser';
import { Heading } from '@app/components/text/Heading';
import { NavigationService } from '@app/navigation/NavigationService';
import type { StackHeaderProps } from '@react-navigation/stack';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { HeaderWrapper } from './HeaderWrapper';
import { StatusBarService } from './StatusBarService';

/** The plain header: back or menu, the title, and what the screen puts at its right. */
export const Header = observer(function Header({ options }: Pick<StackHeaderProps, 'options'>) {
  const navigation = useContainer(NavigationService);
  const { titleColor } = useContainer(StatusBarService);
  // What stands at the right may be an element or a function that makes one. A function is called
  // with an empty object, so it cannot count on any props.
  const { title = '', headerRight: right } = options;
  return (
    <HeaderWrapper>
      <HeaderContainer>
        {navigation.index > 0 ? (
          <HeaderIconButton accessibilityLabel={tStr('Back')} onPress={() => navigation.goBack()}>
            <Icon name="arrow-left" size={16} color="grey9" />
          </HeaderIconButton>
        ) : (
          <HeaderIconButton accessibilityLabel={tStr('Open menu')} onPress={() => navigation.toggleMainMenu()}>
            <Icon name="hamburger" size={20} color="grey9" />
          </HeaderIconButton>
        )}
        <Heading
          level="6"
          numberOfLines={1}
          text={title}
          testID={testIdParser(title, 'Header')}
          style={[styles.title, { color: titleColor }]}
        />
        {typeof right === 'function' ? right({}) : right}
      </HeaderContainer>
    </HeaderWrapper>
  );
});

/**
 * The title takes all the width that is left, which pushes the right-hand part to the edge even
 * when the title is empty.
 */
const styles = StyleSheet.create({ title: { flex: 1 } });
