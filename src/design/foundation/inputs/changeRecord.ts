import type { ChangeEvent } from 'react'

/** A copy of a change event whose target describes the widget instead of its native input. */
export type ChangeRecord<Target> = Omit<ChangeEvent<HTMLInputElement>, 'target'> & {
  target: Target
}

export function toChangeRecord<Target>(
  event: ChangeEvent<HTMLInputElement>,
  target: Target,
): ChangeRecord<Target> {
  return {
    ...event,
    target,
    // Methods, which spreading leaves behind.
    stopPropagation: () => event.stopPropagation(),
    preventDefault: () => event.preventDefault(),
    isPropagationStopped: () => event.isPropagationStopped(),
    isDefaultPrevented: () => event.isDefaultPrevented(),
    persist: () => event.persist(),
  }
}
