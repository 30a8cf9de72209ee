import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { ColumnPageContainer } from '@/design/components/page/PageContainer'
import { TileButton } from '@/design/foundation/buttons/TileButton'
import { ICON } from '@/design/foundation/icons/glyphs'
import { styled } from '@/design/foundation/styling/styled'
import { useModal } from '@/runtime/modals/useModal'
import { routes } from '@/runtime/routing/routes'
import { useUnit } from '@/runtime/site/UnitProvider'
import { isHaccpOffered } from '@/unit/reports/haccpSetup'
import { isNewerGeneration } from '@/unit/site/generations'
import { RefrigerationReportModal } from './RefrigerationReportModal'
import { SystemReportModal } from './SystemReportModal'

export function ReportsPage() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { units } = useUnit()
  const isHM60A = isNewerGeneration(units)
  const [openRefrigerationReport] = useModal(RefrigerationReportModal)
  const [openSystemReport] = useModal(SystemReportModal)
  // The end of the path gives that screen its way back here.
  const openHaccp = () => void navigate(routes.pages.haccp + routes.pages.reports)

  const tiles = [
    { title: 't150', glyph: ICON.REFRIGERATION, open: openRefrigerationReport, isShown: isHM60A },
    { title: 't2261', glyph: ICON.COG, open: openSystemReport, isShown: true },
    { title: 't3110', glyph: ICON.HACCP, open: openHaccp, isShown: isHaccpOffered(units) },
  ]
  return (
    <ColumnPageContainer>
      <Tiles>
        {tiles
          .filter(({ isShown }) => isShown)
          .map(({ title, glyph, open }) => (
            <TileButton
              key={title}
              title={t(title)}
              icon={{ glyph, size: 48 }}
              styles={{ root: { width: 120, minWidth: 'min-content', height: 110 } }}
              onClick={open}
            />
          ))}
      </Tiles>
    </ColumnPageContainer>
  )
}

const Tiles = styled('div')`
  display: flex;
  flex-wrap: wrap;
  justify-content: center;
  gap: 42px;
  padding: 40px ${({ theme }) => theme.spacing.md}px;
`
