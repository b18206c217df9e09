import 'react-native';

/** The props that React Native Web supports and React Native's types lack. */
declare module 'react-native' {
  interface ViewProps {
    /** Out of reach for pointers, the keyboard and the screen reader. */
    inert?: boolean;
    onClick?: () => void;
    onKeyDown?: (event: KeyboardEvent) => void;
  }

  interface SwitchProps {
    activeThumbColor?: string;
  }

  interface TextStyle {
    textShadow?: string;
  }

  interface ViewStyle {
    animationDelay?: string;
    animationDirection?: string;
    animationDuration?: string;
    animationFillMode?: string;
    animationIterationCount?: string;
    animationKeyframes?: object;
    animationTimingFunction?: string;
    backdropFilter?: string;
    backgroundImage?: string;
    contain?: string;
    contentVisibility?: string;
    overflowAnchor?: string;
    overscrollBehaviorY?: string;
    maskImage?: string;
    scrollSnapAlign?: string;
    scrollSnapType?: string;
    transitionDelay?: string;
    transitionDuration?: string;
    transitionProperty?: string;
    transitionTimingFunction?: string;
    userSelect?: 'auto' | 'none' | 'text' | 'contain' | 'all';
    visibility?: string;
    willChange?: string;
  }
}
