import { useEffect, useState } from 'react'

/** Whether it has been so for that long. Never without a time. */
export function useHasLasted(isSo: boolean, milliseconds: number | undefined) {
  const [hasLasted, setLasted] = useState(false)
  useEffect(() => {
    if (!isSo || milliseconds === undefined) return
    const timer = setTimeout(() => setLasted(true), milliseconds)
    return () => {
      clearTimeout(timer)
      setLasted(false)
    }
  }, [isSo, milliseconds])
  return isSo && hasLasted
}
