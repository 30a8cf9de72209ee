/*
 * Runs the buttons, tiles and bars in a real browser and checks what a user would meet: computed
 * styles, roles, focus and texts. Two tables cover paddings and colours, and most other tests work
 * on gallery scenes, whose visible text tells which clicks had an effect. Clicks on disabled
 * controls are forced, since an ordinary one would wait for the control to become enabled.
 */
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import { type Locator, page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ICON } from '../icons/glyphs'
import { Button, type ButtonProps } from './Button'
import { Commands, HeaderItems, Tiles, TooltipsAndLinks } from './Button.gallery'
import { CommandBar } from './CommandBar'

/**
 * A locator looks the element up anew at each use, so it never holds on to one from an earlier
 * drawing.
 */
const button = (name?: string) => page.getByRole('button', { name })
/**
 * Computed values come in one form, colours as rgb and lengths in px, whatever unit the styles
 * were written in.
 */
const styleOf = (locator: Locator) => getComputedStyle(locator.element())
const iconProps = { glyph: ICON.SAVE }

// The second row shows that `small` wins over `large`. In the last, the owner's `px` of 1 comes
// out as 4px and replaces the built-in padding.
test.each<[ButtonProps, string, string]>([
  [{ children: 'Save' }, '12px 16px', '14px'],
  [{ children: 'Save', iconProps, small: true, large: true }, '8px 12px', '13px'],
  [{ children: 'Save', large: true }, '16px 20px', '15px'],
  [{ iconProps }, '16px', '14px'],
  [{ children: 'Save', iconProps, iconOnly: true, small: true }, '12px', '13px'],
  [{ children: 'Save', styles: { root: { p: 0, px: 1 } } }, '0px 4px', '14px'],
])('a button with %j has the padding %s', async (props, padding, fontSize) => {
  await render(<Button {...props} />)
  expect(styleOf(button())).toMatchObject({ padding, fontSize })
})

// An active button wears its hover colour at rest, but being disabled outweighs that. An owner's
// `bg` holds at rest only and gives way to the variant's hover colour.
test.each<[ButtonProps, string, string]>([
  [{ variant: 'strong' }, 'rgb(226, 0, 15)', 'rgb(181, 0, 12)'],
  [{ variant: 'strong', active: true }, 'rgb(181, 0, 12)', 'rgb(181, 0, 12)'],
  [{ variant: 'strong', active: true, disabled: true }, 'rgb(248, 191, 195)', 'rgb(248, 191, 195)'],
  [{ variant: 'tertiary', bg: 'blue' }, 'rgb(0, 0, 255)', 'rgb(244, 244, 244)'],
  [{ getHoverStyles: () => 'background-color: lime;' }, 'rgba(0, 0, 0, 0)', 'rgb(0, 255, 0)'],
  [{ variant: 'unknown' as 'default' }, 'rgba(0, 0, 0, 0)', 'rgba(0, 0, 0, 0)'],
])('a button with %j is %s at rest and %s under the pointer', async (props, rest, hover) => {
  // Transitions are off, as a colour read in mid-fade would match neither value.
  await render(
    <>
      <p>Elsewhere</p>
      <Button {...props} transition="none">
        Save
      </Button>
    </>,
  )
  // The pointer stays where the case before left it, perhaps right over the new button, so it is
  // moved away before the resting colour is read.
  await page.getByText('Elsewhere').hover()
  expect(styleOf(button()).backgroundColor).toBe(rest)
  await button().hover()
  expect(styleOf(button()).backgroundColor).toBe(hover)
})

test('only a submit button submits, and only the keyboard shows the focus ring', async () => {
  // Without `preventDefault` the browser would submit the form and load another page in place of
  // the test.
  const onSubmit = vi.fn((event) => event.preventDefault())
  await render(
    <form onSubmit={onSubmit}>
      <Button>Cancel</Button>
      <Button type="submit">Save</Button>
    </form>,
  )
  await button('Cancel').click()
  expect(onSubmit).not.toHaveBeenCalled()
  expect(styleOf(button('Cancel')).outlineStyle).toBe('none')
  // The click left the focus on Cancel, so a single Tab reaches Save, and Enter then submits. As
  // the focus now came by keyboard, the ring shows.
  await userEvent.keyboard('{Tab}{Enter}')
  expect(onSubmit).toHaveBeenCalledOnce()
  expect(styleOf(button('Save')).outlineStyle).toBe('solid')
})

test('a disabled button explains itself but does nothing; a link button leads on', async () => {
  await render(<TooltipsAndLinks />, { wrapper: MemoryRouter })
  await button('Defrost').click({ force: true })
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('Needs supervisor access')
  await button('Refresh').click()
  await page.getByRole('link', { name: 'Alarms' }).click()
  // The count must be 1 although two buttons were clicked.
  await expect.element(page.getByRole('status')).toHaveTextContent('1 clicks at /alarms')
})

test('a disabled tile ignores clicks', async () => {
  await render(<Tiles />)
  // Choosing an enabled tile first gives the status a value that a click on the disabled one would
  // replace.
  await button('Lighting').click()
  await button('Meters').click({ force: true })
  await expect.element(page.getByRole('status')).toHaveTextContent('Chosen: Lighting')
})

test('an icon-only command has its label as tooltip and stays within a narrow window', async () => {
  await page.viewport(320, 600)
  await render(<Commands />)
  // The window is 320px wide, so a right edge at 320 means that the near commands have not pushed
  // this one out.
  expect(button('Settings').element().getBoundingClientRect()).toMatchObject({
    right: 320,
    width: 50,
    height: 50,
  })
  await button('Settings').click()
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('Settings')
  await button('Undo').click({ force: true })
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('Undo')
  // Undo was clicked last and showed its tooltip, yet the command before it still stands.
  await expect.element(page.getByText('Last command: Settings')).toBeVisible()
})

test("the bar's item styles replace an item's own, and an item may draw itself", async () => {
  await render(
    <CommandBar
      testId="bar"
      styles={{ item: { width: 90 } }}
      farItems={[]}
      items={[
        { name: 'Add', styles: { root: { width: 50, height: 20 } } },
        { key: 'title', testId: 'unused', onRender: ({ key }) => <h2>{key}</h2> },
      ]}
    />,
  )
  // The shared width of 90 replaces the item's styles altogether, so its height of 20 is gone too
  // and the button fills the bar's 50px.
  expect(styleOf(page.getByTestId('commandBarItem'))).toMatchObject({
    width: '90px',
    height: '50px',
  })
  expect(page.getByTestId('bar').element().textContent).toBe('Addtitle')
  // These are the near group and the spacer; the empty `farItems` adds no third child.
  expect(page.getByTestId('bar').element().children).toHaveLength(2)
  // An item that draws itself gets no built-in button, which would have carried the test id.
  expect(page.getByTestId('unused').query()).toBeNull()
})

test('header items follow links and toggle by keyboard, unless they are disabled', async () => {
  await render(<HeaderItems />, { wrapper: MemoryRouter })
  await page.getByRole('link', { name: 'Alarms' }).click()
  await page.getByText('Help').click({ force: true })
  await page.getByText('Reports').click({ force: true })
  // The address is still that of Alarms, so neither of the two forced clicks led anywhere.
  await expect.element(page.getByText('At /alarms')).toBeVisible()
  await expect.element(button('Menu')).toHaveAttribute('aria-expanded', 'false')

  // Besides following the link, the click puts the focus just before Menu, which one Tab then
  // reaches.
  await page.getByRole('link', { name: 'Supervisor' }).click()
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(button('Menu')).toHaveAttribute('aria-expanded', 'true')
  // The small spacing of 12 plus the 1 that an item without text gets.
  expect(styleOf(button('Menu')).padding).toBe('0px 13px')
})
