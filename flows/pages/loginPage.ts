import type { Page } from 'playwright'
import { USERS } from '../../simulator/sites/users'
import type { App } from '../support/fixtures'

export interface LoginOptions {
  /** Default: the supervisor. */
  user?: { user: string; password: string }
  /** Default: the site's first unit. A page that a unit serves asks for none. */
  address?: string
}

/** Logs in, and waits until the login page has made way for the first screen. */
export async function logIn(app: App, options?: LoginOptions) {
  await submitLogin(app, options)
  await loginPage(app.page).form.waitFor({ state: 'detached' })
}

/** Fills the form in and sends it, whatever comes of that. */
export async function submitLogin({ page, site }: App, options: LoginOptions = {}) {
  const { user = USERS.supervisor, address = site.units[0].host } = options
  const login = loginPage(page)

  await login.form.or(login.splashButton).waitFor()
  if (await login.splashButton.isVisible()) await login.splashButton.click()
  await login.user.fill(user.user)
  await login.password.fill(user.password)
  if (await login.address.isVisible()) await login.chooseAddress(address)
  await login.button.click()
}

export function loginPage(page: Page) {
  const address = page.getByTestId('login-ip-selectInputCreatable')
  return {
    form: page.getByTestId('login-form'),
    protocol: page.getByRole('switch', { name: 'HTTPS' }),
    address,
    user: page.getByTestId('loginForm-user-input'),
    password: page.getByTestId('loginForm-passwordInput'),
    button: page.getByTestId('loginButton'),
    error: page.getByTestId('error-Alert'),
    warning: page.getByTestId('warning-Alert'),
    success: page.getByTestId('success-Alert'),
    splashButton: page.getByTestId('embedded-splash-login-button'),
    tab: (title: string) => page.getByTestId(`login-page-${title}-tab`),

    async chooseAddress(text: string) {
      await address.getByRole('combobox').fill(text)
      await address.getByRole('combobox').press('Enter')
    },
  }
}

export function passwordDialog(page: Page) {
  return {
    dialog: page.getByTestId('password-reset-modal'),
    cancelButton: page.getByTestId('login-passwordReset-button'),

    async submit(newPassword: string, confirmation = newPassword) {
      await page.getByTestId('loginForm-new-passwordInput').fill(newPassword)
      await page.getByTestId('loginForm-confirm-passwordInput').fill(confirmation)
      await page.getByTestId('login-modalSubmit-button').click()
    },
  }
}

/** All that the browser keeps of the page: its address, history entry, stores, caches and cookies. */
export async function readTraces(page: Page) {
  const kept = await page.evaluate(async () => {
    const cached: string[] = []
    for (const name of await caches.keys()) {
      const requests = await (await caches.open(name)).keys()
      cached.push(...requests.map(({ url }) => url).filter((url) => /[?#]/.test(url)))
    }
    return [history.state, { ...localStorage }, { ...sessionStorage }, cached]
  })
  const cookies = (await page.context().cookies()).map(({ value }) => decodeURIComponent(value))
  return JSON.stringify([page.url(), kept, cookies])
}
