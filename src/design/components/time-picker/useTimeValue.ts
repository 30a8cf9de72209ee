import { useEffect, useEffectEvent, useState } from 'react'
import { isValidRelativeTime, isValidTimeInput, toTimePickerValue } from './timeValues'

export interface TimeValueOptions {
  /** A time value, or typed text that the owner hands back. */
  value?: string
  defaultValue?: string
  /** Gets a time value, or the raw text while that is not a complete time. */
  onChange?: (value: string) => void
  onValidStateChange?: (isValid: boolean) => void
  useMeridiem?: boolean
}

/** The picker's own copy of the time, which follows the owner's, and whether it is valid. */
export function useTimeValue(options: TimeValueOptions, isRelativeMode: boolean) {
  const { defaultValue, useMeridiem } = options
  // The units write the sign of an offset "after" too.
  const value = isRelativeMode ? options.value?.replace(/^\+/, '') : options.value
  const [{ current, isValid }, setState] = useState(() => {
    const first = stateOf(value || defaultValue)
    return isRelativeMode && (value || !defaultValue) ? { ...first, isValid: true } : first
  })

  const [followed, setFollowed] = useState(value)
  if (value !== followed) {
    setFollowed(value)
    if (value !== current) setState(stateOf(value))
  }

  const reportValidity = useEffectEvent((flag: boolean) => options.onValidStateChange?.(flag))
  useEffect(() => {
    reportValidity(isValid)
  }, [isValid])

  function change(text: string, isTextValid: boolean) {
    setState({ current: text, isValid: isTextValid })
    options.onChange?.(text)
  }

  return {
    shown: value || current,
    current,
    isValid,
    type(text: string) {
      const time = isValidTimeInput(text, useMeridiem) && toTimePickerValue(text, useMeridiem)
      change(time || text, Boolean(time))
    },
    apply: (time: string) => change(time, isValidRelativeTime(time)),
  }
}

function stateOf(value?: string) {
  return { current: value || undefined, isValid: isValidRelativeTime(value) }
}
