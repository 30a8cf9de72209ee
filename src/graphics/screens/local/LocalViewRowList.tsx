/*
 * Turns the listing into one of four views: an error with a retry, a spinner, an empty state or
 * the table of rows. The order of the checks matters: errors come before the empty list, and
 * isLoading counts only while there are no files, so a refresh leaves the known rows on screen. If
 * that refresh fails, the rows stay under a warning that they may be stale. A unitLoadError, in
 * contrast, replaces even known rows.
 */
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { EmptyState } from '@/design/foundation/feedback/EmptyState'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { MAX_LOCAL_VIEWS } from '@/unit/graphics/constants'
import { ListHeader, ListState } from '../list/listParts'
import { LocalViewRow } from './LocalViewRow'
import type { LocalPanelProps } from './panelProps'

const ERROR_HEIGHT = 300

export function LocalViewRowList({ listing, access }: LocalPanelProps) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const isExtraSmall = useIsExtraSmall()
  const { vizFileData, isLoading, fetchVizFileError, unitLoadError, mutate } = listing
  // Missing data becomes an empty list, so the checks below can go by its length alone.
  const files = vizFileData?.files.file ?? []

  // After a failure, an empty list is no proof that there is nothing.
  if (unitLoadError || (fetchVizFileError && files.length === 0)) {
    // A unitLoadError calls for loading the whole page again, while a failed read of the list
    // needs just mutate. The arrow function keeps location as the receiver, without which reload
    // would throw.
    const retry = unitLoadError ? () => location.reload() : mutate
    return (
      <ListState height={ERROR_HEIGHT}>
        <ContentError title={t('t951')} message={t('t959')} onRetryClick={retry} />
      </ListState>
    )
  }
  if (files.length === 0) {
    return (
      <ListState>
        {isLoading ? (
          <Spinner size={SpinnerSize.small} />
        ) : (
          <EmptyState styles={{ root: { color: palette.text.secondary } }}>
            <EmptyState.Icon glyph={ICON.GRAPHICEDIT} size={64} />
            <EmptyState.SubTitle color="inherit">{t('t3524')}</EmptyState.SubTitle>
          </EmptyState>
        )}
      </ListState>
    )
  }

  // Keyed by file name, a row keeps its state when the order changes, which requires the names to
  // be unique. A file without an entry in vizindex gets its place counted from 1, so the third row
  // falls back to "3".
  return (
    <>
      {Boolean(fetchVizFileError) && <StaleWarning>{t('t4100')}</StaleWarning>}
      <Div role="table" aria-label={t('t3527', { totalFiles: files.length })}>
        {!isExtraSmall && <ListHeader columns={[{ title: t('t347'), width: '100%' }]} />}
        {files.map((file, place) => (
          <LocalViewRow
            key={file}
            {...{ file, access }}
            vizindex={vizFileData?.vizindex[file] ?? String(place + 1)}
            isMaxFiles={files.length >= MAX_LOCAL_VIEWS}
            onUnitChanged={mutate}
          />
        ))}
      </Div>
    </>
  )
}
