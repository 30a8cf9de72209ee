/*
 * Hands its props to `Form`, spreading `styles.root` last so that it wins over an equal prop.
 */
import type { ComponentProps } from 'react'
import { Form } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'

/** The form wrapper. */
export function Box({ styles, ...props }: ComponentProps<typeof Form> & { styles?: PartStyles }) {
  return <Form {...props} {...styles?.root} />
}
