import { createRef } from 'react'
import { Link, MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { createTheme } from '../theme/theme'
import { Div, Input, Svg } from './primitives'
import { styled } from './styled'

const drawn = () => page.getByTestId('it').element()
const styleOfIt = () => getComputedStyle(drawn())

const Base = styled(Div).attrs(({ theme }) => ({ mt: 1, mb: 1, color: theme.palette.error.main }))``
const Derived = styled(Base).attrs(() => ({ mb: 3 }))<{ $wide?: boolean }>`
  width: ${({ $wide }) => ($wide ? 200 : 100)}px;
`

test("the caller wins over an element's defaults, and those over its base's", async () => {
  const screen = await render(<Derived testId="it" color="blue" mt={undefined} />)
  expect(styleOfIt()).toMatchObject({
    marginTop: '4px',
    marginBottom: '16px',
    color: 'rgb(0, 0, 255)',
  })
  await screen.rerender(<Derived testId="it" m={2} />)
  expect(styleOfIt().margin).toBe('8px')
})

test('style rules win over style properties, responsive ones too', async () => {
  await render(<Derived testId="it" $wide width={[20, 30]} />)
  expect(styleOfIt().width).toBe('200px')
  expect(drawn().getAttributeNames().sort()).toEqual(['class', 'color', 'data-testid'])
})

test('a router link drawn through `as` keeps the look and gets no stray attribute', async () => {
  const errors = vi.spyOn(console, 'error')
  await render(
    <MemoryRouter>
      <Div as={Link} to="/x" testId="it" mt={1} />
    </MemoryRouter>,
  )
  expect(drawn().getAttribute('href')).toBe('/x')
  expect(drawn().getAttributeNames().sort()).toEqual([
    'class',
    'data-discover',
    'data-testid',
    'href',
  ])
  expect(styleOfIt().marginTop).toBe('4px')
  expect(errors).not.toHaveBeenCalled()
})

test('only the attributes of the drawn kind reach the page', async () => {
  const input = createRef<HTMLInputElement>()
  await render(
    <>
      <Input elRef={input} size="small" opacity={0.5} placeholder="a" {...{ variant: 'b' }} />
      <Svg testId="it" viewBox="0 0 1 1" opacity={0.5} />
    </>,
  )
  expect(input.current?.getAttributeNames().sort()).toEqual(['class', 'placeholder'])
  expect(drawn().getAttributeNames()).toEqual(expect.arrayContaining(['viewBox', 'opacity']))
})

test("an element's own theme wins over the provided one", async () => {
  await render(<Base testId="it" theme={createTheme({ palette: { error: { main: 'green' } } })} />)
  expect(styleOfIt().color).toBe('rgb(0, 128, 0)')
})

test('a later property wins over an earlier responsive one at every width', async () => {
  await render(<Div testId="it" px={[1, 2]} pl={0} />)
  expect(styleOfIt().padding).toBe('0px 8px 0px 0px')
})

test('a value that is no style is ignored and spoils no other', async () => {
  await render(<Div testId="it" color="red}" mt={1} />)
  expect(styleOfIt().marginTop).toBe('4px')
})

test('an application may draw hundreds of different boxes without a warning', async () => {
  const warnings = vi.spyOn(console, 'warn')
  await render(Array.from({ length: 250 }, (_, height) => <Div key={height} height={height} />))
  expect(warnings).not.toHaveBeenCalled()
})
