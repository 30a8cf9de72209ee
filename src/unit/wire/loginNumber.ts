let loginNumber = 0

/** Called by every login and logout: whatever is still under way belongs to a former login. */
export function raiseLoginNumber() {
  loginNumber += 1
}

/** Gives a test that holds until the next login or logout begins. */
export function bindToLogin(): () => boolean {
  const bound = loginNumber
  return () => bound === loginNumber
}
