import 'react-native';

/** What the web port passes on and the toolkit's own types lack. */
declare module 'react-native' {
  interface ViewProps {
    /** Out of reach for pointers, the keyboard and the screen reader. */
    inert?: boolean;
  }
}
