export interface PasswordChange {
  /** The one that has expired. */
  password: string
  newPassword: string
  confirmPassword: string
}

interface PasswordChangeRule {
  test(values: PasswordChange, strongPassword?: string): boolean
  /** The message key for values that fail the test. */
  message: string
}

const STRONG_PASSWORD = [/^\S{8,100}$/, /\d/, /[a-z]/, /[A-Z]/, /[^a-zA-Z\d]/]

export const passwordChangeRules: readonly PasswordChangeRule[] = [
  {
    message: 't3456',
    test: (values) => values.newPassword !== '' && values.confirmPassword !== '',
  },
  { message: 't3176', test: (values) => values.newPassword === values.confirmPassword },
  { message: 't3177', test: (values) => values.newPassword !== values.password },
  {
    message: 't3175',
    test: ({ newPassword }, strongPassword) =>
      strongPassword !== '1' || STRONG_PASSWORD.every((pattern) => pattern.test(newPassword)),
  },
]

/** The message key of the first rule that the values break. */
export function findBrokenPasswordRule(values: PasswordChange, strongPassword?: string) {
  return passwordChangeRules.find(({ test }) => !test(values, strongPassword))?.message
}
