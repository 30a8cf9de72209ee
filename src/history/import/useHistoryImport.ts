import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { assignNodeTypeNames, groupHistoryConfigs } from '@/unit/history/pointGroups'
import { type HstFile, readHstFile } from '../export/hstFile'
import { NOTHING_CHOSEN, useHistoryContext } from '../state/HistoryContext'

export type HistoryImport = ReturnType<typeof useHistoryImport>

/** The loaded file. A refused one leaves it in place, and of two chosen quickly the later counts. */
export function useHistoryImport() {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const { imported } = useHistoryContext()
  const [file, setFile] = useState<HstFile>()
  const latest = useRef<File>(undefined)

  const { run } = useUserCommand(readHstFile, {
    allowsOverlap: true,
    failureNotice: false,
    onSuccess(content, chosen) {
      if (latest.current !== chosen) return
      setFile(content)
      // The filter stays, and what it finds must not lie hidden in folded groups.
      const groups = groupHistoryConfigs(assignNodeTypeNames(content.historyConfigs, t))
      const openSections = imported.filterValue ? [...groups.keys()] : []
      imported.update({ ...NOTHING_CHOSEN, openSections, dateRange: content.dateRange })
    },
    onFailure(error, chosen) {
      if (latest.current === chosen) showError(describeFailure(error, t), { title: 't17' })
    },
  })

  /** Tells whether the file could be read; never fails. */
  function handleFile(chosen: File) {
    latest.current = chosen
    return run(chosen)
  }

  return { file, handleFile }
}
