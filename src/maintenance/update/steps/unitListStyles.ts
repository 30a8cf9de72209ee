/** The list scrolls, which would cut off its cards' shadows without this room around them. */
export const UNIT_LIST_STYLES = {
  list: { maxHeight: 280, margin: '0 -4px', padding: '2px 4px' },
}
