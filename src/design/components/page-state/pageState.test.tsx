import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ContentError } from './ContentError'
import { EmptyPage } from './EmptyPage'
import { ErrorBoundary } from './ErrorBoundary'
import { Overlay } from './Overlay'
import { CaughtFailure } from './PageState.gallery'
import { PageStateContainer } from './PageStateContainer'

test.each([
  [{ isBusy: true }, 'spinner'],
  [{ isReady: true }, 'Content'],
  [{ isBusy: true, isReady: true }, ''],
  [{}, ''],
  [{ isError: true, isBusy: true }, 'Loading failed'],
  [{ isError: true, isReady: true }, 'Loading failed'],
])('a page with %j shows "%s"', async (state, shown) => {
  await render(<PageStateContainer {...state}>Content</PageStateContainer>)
  const parts = [
    page.getByTestId('spinner-wrapper').query() && 'spinner',
    page.getByTestId('contentError-title-header').query()?.textContent,
    page.getByText('Content', { exact: true }).query()?.textContent,
  ]
  expect(parts.join('')).toBe(shown)
})

test('a busy page covers itself, not what stands beside it', async () => {
  await render(<PageStateContainer isBusy width={300} height={200} />)
  const overlay = page.getByTestId('spinner-wrapper').element().closest('article > div')
  expect(overlay?.getBoundingClientRect()).toMatchObject({ width: 300, height: 200 })
})

test('a failure while drawing is replaced by the fallback, whose retry reloads the page', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const navigations: string[] = []
  const holdBack = (event: NavigateEvent) => {
    navigations.push(event.navigationType)
    event.preventDefault()
  }
  navigation.addEventListener('navigate', holdBack)
  onTestFinished(() => {
    navigation.removeEventListener('navigate', holdBack)
    logged.mockRestore()
  })

  await render(<CaughtFailure />)
  await page.getByText('Fail while drawing').click()
  await expect.element(page.getByText('An error occurred')).toBeVisible()
  expect(document.body.textContent).not.toContain('Broken on purpose')
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect.poll(() => navigations).toEqual(['reload'])
})

test('a failure does not follow the user to the next page', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  function Broken(): never {
    throw new Error('Broken on purpose')
  }
  const screen = await render(
    <ErrorBoundary resetKey="/a">
      <Broken />
    </ErrorBoundary>,
  )
  await screen.rerender(<ErrorBoundary resetKey="/b">Next page</ErrorBoundary>)
  await expect.element(page.getByText('Next page')).toBeVisible()
})

test('an error without title and retry shows its message alone', async () => {
  const { container } = await render(<ContentError title="" message="No answer" />)
  expect(container.textContent).toBe('No answer')
  expect(page.getByRole('heading').elements()).toHaveLength(1)
})

test.each([
  [{}, 'rgb(255, 255, 255)'],
  [{ noBackground: true }, 'rgba(0, 0, 0, 0)'],
  [{ noBackground: true, transparent: true }, 'rgba(255, 255, 255, 0.5)'],
])('an overlay with %j is %s', async (props, color) => {
  await render(<Overlay testId="overlay" {...props} />)
  expect(getComputedStyle(page.getByTestId('overlay').element()).backgroundColor).toBe(color)
})

test('the import button opens the chooser, and the same file can be chosen again', async () => {
  const handleBrowse = vi.fn()
  await render(<EmptyPage title="History" showImportButton handleBrowse={handleBrowse} />)
  const chooser = document.querySelector('input') as HTMLInputElement
  const opened = vi.spyOn(chooser, 'click').mockImplementation(() => {})
  await page.getByRole('button', { name: 'Import .hst file' }).click()
  expect(opened).toHaveBeenCalledOnce()

  await userEvent.upload(chooser, new File(['data'], 'week.hst'))
  expect(handleBrowse.mock.calls.map(([file]) => file.name)).toEqual(['week.hst'])
  expect(chooser.value).toBe('')
})
