/*
 * Lays out a header as one row: the back or menu button, the title and the screen's own content.
 * The title and that content come from the stack options, the choice of button from the navigation
 * service and the title's colour from the status bar service.
 */
import { useContainer } from '@app/core/container/useContainer';
import { NavigationService } from '@app/navigation/NavigationService';
import type { StackHeaderProps } from '@react-navigation/stack';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { HeaderContainer } from '../side-panel/blocks/HeaderContainer';
import { testIdParser } from '../side-panel/blocks/labelParsers';
import { Heading } from '../text/Heading';
import { BackOrMenuButton } from './BackOrMenuButton';
import { HeaderWrapper } from './HeaderWrapper';
import { StatusBarService } from './StatusBarService';

/** The plain header: back or menu, the title, and what the screen puts at its right. */
export const Header = observer(function Header({ options }: Pick<StackHeaderProps, 'options'>) {
  const navigation = useContainer(NavigationService);
  const { titleColor } = useContainer(StatusBarService);
  // `headerRight` may be a function or a ready node, so the row calls the first with empty props
  // and places the second as it is.
  const { title = '', headerRight: right } = options;
  return (
    <HeaderWrapper>
      <HeaderContainer>
        <BackOrMenuButton onBack={navigation.index > 0 ? () => navigation.goBack() : null} />
        <Heading
          level="6"
          aria-level={1}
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
 * The title takes the width left over, which pushes the right part to the edge.
 */
const styles = StyleSheet.create({ title: { flex: 1 } });
