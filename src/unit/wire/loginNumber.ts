let loginNumber = 0
let isLoggedOut = false
const endings = new Set<() => void>()

/** Called by every login and logout: whatever is still under way belongs to a former login. */
export function raiseLoginNumber() {
  loginNumber += 1
  isLoggedOut = false
  for (const end of endings) end()
}

export function endLogin() {
  raiseLoginNumber()
  isLoggedOut = true
}

/** For a user who is handed in, logged in already. */
export function adoptLogin() {
  isLoggedOut = false
}

/** From a logout until the next login begins. */
export function hasLoggedOut(): boolean {
  return isLoggedOut
}

/** Gives a test that holds until the next login or logout begins. */
export function bindToLogin(): () => boolean {
  const bound = loginNumber
  return () => bound === loginNumber
}

/** State that begins anew with every login and logout. */
export function perLogin<State>(create: () => State): () => State {
  let state: State
  let isCurrent = () => false
  return () => {
    if (!isCurrent()) {
      state = create()
      isCurrent = bindToLogin()
    }
    return state
  }
}

/** The outcome of a step, unless the login ends before it: then it fails, and at once. */
export function withinLogin<Result>(step: Promise<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const end = () => reject(new Error('The login has ended'))
    endings.add(end)
    step.then(resolve, reject).finally(() => endings.delete(end))
  })
}
