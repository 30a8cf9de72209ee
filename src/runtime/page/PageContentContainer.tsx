/*
 * Puts a page into a positioned box that leaves room for the suspension warning while the login
 * unit's polling is suspended.
 */
import type { PropsWithChildren } from 'react'
import { Div } from '@/design/foundation/styling/primitives'
import { useIsLoginUnitPollingSuspended } from '../site/usePollingSuspended'

/** The room that the warning of suspended polling takes above a page. */
export const SUSPENSION_WARNING_HEIGHT = '66px'

export function PageContentContainer({
  height,
  children,
}: PropsWithChildren<{ height?: string | number }>) {
  const isSuspended = useIsLoginUnitPollingSuspended()
  // In a parent of 600px this leaves 534px; a given height is used as it is.
  const remaining = isSuspended ? `calc(100% - ${SUSPENSION_WARNING_HEIGHT})` : '100%'
  return (
    <Div position="relative" height={height ?? remaining}>
      {children}
    </Div>
  )
}
