import type { Container } from './Container';
import { Token } from './Token';

/** The container itself: the application's, a screen's, or that of one synchronisation run. */
export const ContainerType = Token.for<Container>('Container');
