import { Input } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'

/** A native input behind a drawn control: unseen and without room, yet reached by the keyboard. */
export const HiddenInput = styled(Input).attrs(() => ({
  position: 'absolute',
  width: '1px',
  height: '1px',
  m: 0,
  opacity: 0,
}))``
