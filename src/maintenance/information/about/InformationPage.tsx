import { useTranslation } from 'react-i18next'
import { FlaggedRouteSwitch } from '@/runtime/routing/FlaggedRouteSwitch'
import { routes } from '@/runtime/routing/routes'
import { ListAndPane } from '../../ListAndPane'
import { StaticMarkdownPage } from './StaticMarkdownPage'

const { releaseNotes, privacy, licenses } = routes.pages.information

const TEXTS = [
  { path: releaseNotes, labelKey: 't3083', fileName: 'version-updates.json' },
  { path: privacy, labelKey: 't3084', fileName: 'privacy.json' },
  { path: licenses, labelKey: 't3085', fileName: 'license.json' },
]

const ROUTES = TEXTS.map(({ path, fileName }) => ({
  path,
  component: StaticMarkdownPage,
  props: { fileName },
}))

export function InformationPage() {
  const { t } = useTranslation()
  return (
    <ListAndPane
      label={t('t3082')}
      entries={TEXTS.map(({ path, labelKey }) => ({ to: path, label: t(labelKey) }))}
      listTestId="information-splitView-list"
      commandBarTestId="informationSplitView-commandbar"
    >
      <FlaggedRouteSwitch routes={ROUTES} />
    </ListAndPane>
  )
}
