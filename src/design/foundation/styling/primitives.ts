import type { ComponentProps } from 'react'
import { createSystemElement, styled } from './styled'
import {
  articleProps,
  asideProps,
  background,
  border,
  controlProps,
  formProps,
  space,
  systemProps,
  typography,
} from './styleProps'

export type DivProps = ComponentProps<typeof Div>

const linkProps = [
  ...formProps,
  ...typography,
  'textDecoration',
  'textOverflow',
  'outline',
  'userSelect',
  'borderBottom',
] as const

export const Div = createSystemElement('div', systemProps, 'Div')
export const Span = createSystemElement('span', systemProps, 'Span')
export const Label = createSystemElement('label', systemProps, 'Label')
export const Svg = createSystemElement('svg', systemProps)
export const H1 = createSystemElement('h1', systemProps)
export const H2 = createSystemElement('h2', systemProps)
export const H3 = createSystemElement('h3', systemProps)
export const H4 = createSystemElement('h4', systemProps)
export const H5 = createSystemElement('h5', systemProps)
export const H6 = createSystemElement('h6', systemProps)
export const A = createSystemElement('a', linkProps, 'A')
export const Article = createSystemElement('article', articleProps, 'Article')
export const ButtonElement = createSystemElement('button', controlProps, 'Button')
export const Input = createSystemElement('input', controlProps, 'Input')
export const Td = createSystemElement('td', controlProps, 'Td')
export const Th = createSystemElement('th', controlProps, 'Th')
export const Aside = createSystemElement('aside', asideProps, 'Aside')
export const Form = createSystemElement('form', formProps, 'Form')
export const Li = createSystemElement('li', [...asideProps, 'listStyle', 'cursor'])
export const Ul = createSystemElement('ul', [...asideProps, 'listStyle'])
export const HeaderElement = createSystemElement('header', ['display', ...space])
export const Tr = createSystemElement('tr', [...space, ...background, ...border])

export const P = styled(createSystemElement('p', systemProps)).attrs(({ theme }) => ({
  fontFamily: theme.typography.fontFamily,
  fontSize: theme.typography.fontSizeBase,
  lineHeight: theme.typography.lineHeightBase,
  color: theme.palette.text.primary,
}))``
P.displayName = 'P'
