import type { ReactNode } from 'react'
import { Icon } from '@/design/foundation/icons/Icon'
import { styled } from '@/design/foundation/styling/styled'

export interface EquipmentBaseTileHeaderProps {
  title?: ReactNode
  subTitle?: ReactNode
  /** A value of `ICON`. It turns over while `isOpen`. */
  icon?: string
  isOpen?: boolean
}

export function EquipmentBaseTileHeader(props: EquipmentBaseTileHeaderProps) {
  const { title, subTitle, icon, isOpen } = props
  return (
    <Line>
      <Icon glyph={icon} rotate={isOpen ? 180 : 0} styles={{ root: { flex: 'none' } }} />
      <Texts>
        <Title>{title}</Title>
        {subTitle && <SubTitle>{subTitle}</SubTitle>}
      </Texts>
    </Line>
  )
}

const Line = styled('div')`
  display: flex;
  flex: 1;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  min-width: 0;
`

const Texts = styled('div')`
  flex: 1;
  min-width: 0;
  line-height: 1.25;
  white-space: nowrap;

  > * {
    overflow: hidden;
    text-overflow: ellipsis;
  }
`

const Title = styled('div')`
  font-size: ${({ theme }) => theme.typography.fontSizeLarge};
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
`

const SubTitle = styled('div')`
  color: ${({ theme }) => theme.palette.text.secondary};
  font-size: ${({ theme }) => theme.typography.fontSizeSmall};
`
