let loginNumber = 0
let isLoggedOut = false

/** Called by every login and logout: whatever is still under way belongs to a former login. */
export function raiseLoginNumber() {
  loginNumber += 1
  isLoggedOut = false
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
