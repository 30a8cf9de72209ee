import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'

/** A column over the whole window, in the maker's colours. */
export const BrandBackdrop = styled(Div)`
  position: fixed;
  inset: 0;
  display: flex;
  flex-direction: column;
  align-items: center;
  overflow: auto;
  background: radial-gradient(${({ theme }) => theme.palette.brand.light} 65%, #4c0209 135%);
  & > * {
    flex-shrink: 0;
  }
`

export function MakerLogo({ size }: { size: number }) {
  const root = { testId: 'veltrona-logo' }
  return (
    <Icon
      glyph={ICON.VELTRONA}
      viewBox="20 -100 350 350"
      size={size}
      color="white"
      styles={{ root }}
    />
  )
}
