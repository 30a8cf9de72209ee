import { endOfDay } from 'date-fns'
import { useState } from 'react'
import { createTimeSlotGetter } from './timeSlots'

/** The slots of the day that starts at `min`: the same object until the day or the step changes. */
export function useTimeSlots(min: Date, timeStep: number) {
  const max = endOfDay(min)
  const [held, setHeld] = useState(() => createTimeSlotGetter({ min, max, timeStep }))
  const slots = held.update(min, max, timeStep)
  if (slots !== held) setHeld(slots)
  return slots
}
