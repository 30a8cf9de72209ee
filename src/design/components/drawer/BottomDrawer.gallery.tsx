/*
 * Shows the bottom drawer in two settings, inside a parent and at the bottom of the window.
 */
import { Div } from '../../foundation/styling/primitives'
import { BottomDrawer } from './BottomDrawer'

/**
 * The parent has to be positioned, as the drawer fills it absolutely. Of its 300px about 12 still
 * show when closed, and at most some 180 when open.
 */
export function InItsParent() {
  return (
    <Div position="relative" height={300} border="1px dashed grey">
      <BottomDrawer shouldRenderInParent sneakPeakPercent={4} maxOpenPercent={60}>
        <Div px={3}>
          {['Dairy', 'Meat', 'Fish', 'Fruit', 'Ice cream', 'Bakery', 'Drinks'].map((name) => (
            <p key={name}>{name}</p>
          ))}
        </Div>
      </BottomDrawer>
    </Div>
  )
}

export function AtTheBottomOfTheWindow() {
  return (
    <BottomDrawer sneakPeakPercent={1}>
      <Div p={3}>A short content opens the drawer only as far as it needs.</Div>
    </BottomDrawer>
  )
}
