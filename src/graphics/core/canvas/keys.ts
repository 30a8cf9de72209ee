/** By key code, which follows the letter on the key also where the layout is not Latin. */
export enum KeyCode {
  ESCAPE = 27,
  LEFT = 37,
  UP = 38,
  RIGHT = 39,
  DOWN = 40,
  DELETE = 46,
  Y = 89,
  Z = 90,
}

export const NUDGES: Record<number, [dx: number, dy: number] | undefined> = {
  [KeyCode.LEFT]: [-1, 0],
  [KeyCode.UP]: [0, -1],
  [KeyCode.RIGHT]: [1, 0],
  [KeyCode.DOWN]: [0, 1],
}

const DIALOG = '[role="dialog"], [role="alertdialog"]'

/** The canvas listens on the whole page, but a key that is typed into something else is not its own. */
export function isKeyForCanvas({ target, defaultPrevented }: KeyboardEvent, container: Element) {
  if (defaultPrevented || document.querySelector('[aria-modal="true"]')) return false
  if (!(target instanceof HTMLElement) || container.contains(target)) return true
  return !target.isContentEditable && !target.closest(`input, textarea, select, ${DIALOG}`)
}
