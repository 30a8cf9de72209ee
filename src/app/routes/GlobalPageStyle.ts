import { createGlobalStyle } from '@/design/foundation/styling/styled'

export const GlobalPageStyle = createGlobalStyle`
  html,
  body {
    display: flex;
    width: 100%;
    max-width: 100%;
    height: 100%;
    max-height: 100%;
    margin: 0;
  }
  body {
    font-family: system-ui, -apple-system, 'Segoe UI', Roboto, Ubuntu, Cantarell, 'Noto Sans',
      sans-serif, 'Apple Color Emoji', 'Segoe UI Emoji', 'Segoe UI Symbol', 'Noto Color Emoji';
    font-size: 14px;
    line-height: 1.5;
    color: #303844;
    background-color: #fafcfc;
  }
  #root {
    display: flex;
    flex-direction: column;
    width: 100%;
    min-width: 320px;
    height: 100%;
    /* Or bare text would differ from the widgets around it. */
    font-family: ${({ theme }) => theme.typography.fontFamily};
  }
`
