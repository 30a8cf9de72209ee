/*
 * Hands a theme down through the context of styled-components, so styled components and useTheme
 * read the same value. Where no provider stands above, useTheme falls back to defaultTheme.
 */
import './contrastThemes.css'
import { type ComponentType, type PropsWithChildren, useContext } from 'react'
import { ThemeContext } from 'styled-components'
import { defaultTheme, type Theme } from './theme'

/**
 * Gives the theme argument in styled-components callbacks the program's own Theme type.
 */
declare module 'styled-components' {
  interface DefaultTheme extends Theme {}
}

export function ThemeProvider({ theme, children }: PropsWithChildren<{ theme: Theme }>) {
  return <ThemeContext value={theme}>{children}</ThemeContext>
}

export function useTheme(): Theme {
  return useContext(ThemeContext) ?? defaultTheme
}

export function withTheme<Props extends { theme: Theme }>(Component: ComponentType<Props>) {
  return function WithTheme(props: Omit<Props, 'theme'>) {
    // The given props are spread last, so a theme passed in spite of the type would win over the
    // one from the context.
    return <Component {...({ theme: useTheme(), ...props } as Props)} />
  }
}
