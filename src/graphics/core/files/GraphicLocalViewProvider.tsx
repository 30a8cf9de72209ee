import { createContext, type PropsWithChildren, type ReactNode, use } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { type LocalGraphic, openLocalGraphic } from '@/unit/graphics/files/localGraphic'
import { isNewerGeneration } from '@/unit/site/generations'
import { useFileForEditing } from './useFileForEditing'

const LocalViewContext = createContext<LocalGraphic | null>(null)

interface GraphicLocalViewProviderProps extends PropsWithChildren {
  /** Drawn in place of the editor while the graphic is read, and when it cannot be. */
  renderMissing: (state: { isLoading: boolean; isError: boolean }) => ReactNode
}

/** Opens the local graphic that the address names, for the editor inside. */
export function GraphicLocalViewProvider(props: GraphicLocalViewProviderProps) {
  const { renderMissing, children } = props
  const { graphId = '' } = useParams()
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, getFirstValidUrl, getFirstValidUnitNetwork } = useUnit()

  const file = useFileForEditing(graphId, async () => {
    const [loginUnit] = units
    if (!user || !loginUnit) return undefined
    const reach = { urlOf: getFirstValidUrl, unitNetworkOf: getFirstValidUnitNetwork }
    const isHM60A = isNewerGeneration(units)
    return openLocalGraphic({ graphId, url, user, loginUnit, isHM60A, t, ...reach })
  })

  if (!file?.content) return renderMissing({ isLoading: !file, isError: Boolean(file) })
  return (
    <LocalViewContext key={graphId} value={file.content}>
      {children}
    </LocalViewContext>
  )
}

export function useLocalView(): LocalGraphic {
  const view = use(LocalViewContext)
  if (!view) throw new Error('useLocalView must be used within a GraphicLocalViewProvider')
  return view
}
