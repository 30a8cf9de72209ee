/*
 * Gives stored views new backgrounds in three steps: pick SVG files, confirm the matches, read the
 * result. useSvgFiles reads the files, pairs each with a view by its name and preselects those
 * that found one. The dialog sends the selected pairs to replaceBackgroundImages and keeps the
 * outcome for Counts. No step is stored: it follows from whether there are rows and an outcome.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useFilePicker } from '@/design/components/forms/useFilePicker'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import type { ButtonProps } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div, P } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useNotices } from '@/runtime/hooks/useNotices'
import { BusyDialog } from '@/runtime/modals/BusyDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { toShortDataUrl } from '@/unit/graphics/drawing/styles'
import type { View } from '@/unit/graphics/model/View'
import {
  findViewOfFile,
  type ReplaceOutcome,
  replaceBackgroundImages,
  type SvgBackground,
} from '@/unit/graphics/storage/replaceBackgrounds'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { describeCause } from '../../core/describeCause'
import { readImageWithSize, SVG_IMAGE_TYPE } from '../../core/files/backgroundFile'
import { ChoiceList, type ChoiceRow } from '../../core/migration/ChoiceList'
import { ReplaceStep } from '../frame/constants'
import { NARROW_DIALOG } from '../save/UnitWorkDialog'
import { SAVE_FAILURE, useListCommand } from './useListCommand'

/**
 * Without a view the file's row carries a refusal text and is not preselected.
 */
interface SvgFile extends SvgBackground {
  /** Of the top level. */
  view?: View
}

/** Gives many cloud views a new background at once, each from the SVG file of its name. */
export function SvgBackgroundReplaceModal(props: ModalProps & { storage: ViewStorage | null }) {
  const { onClose, storage } = props
  const { t } = useTranslation()
  const { rows, selected, setSelected, loadSvgFiles } = useSvgFiles(storage?.getViews() ?? [])
  const [outcome, setOutcome] = useState<ReplaceOutcome>()
  const picker = useFilePicker({
    accept: '.svg',
    multiple: true,
    testId: 'svg-files',
    onPick: (files) => void loadSvgFiles(files),
  })

  const replace = useListCommand(async () => {
    if (!storage) return
    // Files without a view are dropped here. The map is keyed by view, so of two selected files
    // for the same view the later one would be used.
    const pairs = selected.flatMap((file) => (file.view ? [[file.view, file] as const] : []))
    const outcome = await replaceBackgroundImages(storage, new Map(pairs))
    // Stored before the throw, so that the counts of what was replaced and what failed appear even
    // if the writing failed. The thrown error then reaches useListCommand, which was given
    // SAVE_FAILURE for it.
    setOutcome(outcome)
    if (outcome.writeError) throw outcome.writeError
  }, SAVE_FAILURE)
  const { isRunning } = replace
  // While the replacement runs, leaving is held back, and the cancel button, the start button and
  // dismissal are disabled too.
  useLeaveGuard(isRunning && 'hold')

  // Rows exist as soon as files are picked, before they are read. If none of them can be read the
  // rows are empty again and the dialog is back at the first step, ready for another pick.
  const choosing = rows.length > 0 ? ReplaceStep.SECOND : ReplaceStep.FIRST
  // An outcome outranks the rows: with 3 files picked this is SECOND, and THIRD once the
  // replacement has returned, though the rows are still there.
  const step = outcome ? ReplaceStep.THIRD : choosing
  // The variant is chosen below by comparing each button with this object. A copy of it in the
  // table would be drawn as a primary button.
  const cancel = { children: t('t45'), disabled: isRunning, onClick: onClose }
  const start = { children: t('t44'), disabled: isRunning || selected.length === 0 }
  const buttons: Record<ReplaceStep, ButtonProps[]> = {
    [ReplaceStep.FIRST]: [cancel, { children: t('t810'), onClick: picker.open }],
    [ReplaceStep.SECOND]: [cancel, { ...start, onClick: () => void replace.run() }],
    [ReplaceStep.THIRD]: [{ children: t('t108'), onClick: onClose }],
  }

  return (
    <BusyDialog
      title={t('t3200')}
      testId="replace-background-modal"
      onDismiss={isRunning ? undefined : onClose}
      fillsPhone
      style={NARROW_DIALOG}
      styles={{ contentContainer: { maxHeight: ['none', '40vh'] } }}
      actionButtons={buttons[step].map((button) => ({
        ...button,
        variant: button === cancel ? 'secondary' : 'primary',
        keepsFocus: true,
      }))}
    >
      {step === ReplaceStep.FIRST && (
        <>
          <Alert type="warning" message={t('t3825')} />
          <P fontWeight="bold">{t('t3201')}</P>
          <P fontWeight="bold" whiteSpace="pre-line" mb={0}>
            {t('t3202')}
          </P>
        </>
      )}
      {step === ReplaceStep.SECOND && !isRunning && (
        <>
          <P mt={0}>{t('t3203')}</P>
          <ChoiceList rows={rows} chosen={selected} onChange={setSelected} thumbnailSize={50} />
        </>
      )}
      {step === ReplaceStep.SECOND && isRunning && <WorkProgress isWorking text="" />}
      {outcome && <Counts {...outcome} />}
      {picker.input}
    </BusyDialog>
  )
}

function useSvgFiles(views: readonly View[]) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const [rows, setRows] = useState<ChoiceRow<SvgFile>[]>([])
  const [selected, setSelected] = useState<SvgFile[]>([])
  const refuse = (text: string) => showError(text, { title: 't17' })

  // Gives a list of one row or none, which loadSvgFiles flattens.
  async function read(svg: File, chosenNames: string[]): Promise<ChoiceRow<SvgFile>[]> {
    const { name } = svg
    // Catching here keeps one unreadable file from rejecting the Promise.all in loadSvgFiles and
    // losing the rest. The file is named in an error and gets no row.
    const picture = await readImageWithSize(svg).catch(() => refuse(`${name}: ${t('t4721')}`))
    if (!picture) return []
    const { base64, width, height } = picture
    const view = findViewOfFile(views, name, chosenNames)
    // The image to be stored goes through toShortDataUrl, while the thumbnail uses the data as it
    // was read.
    const file = { image: toShortDataUrl(base64), width, height, view }
    return [{ name, file, thumbnail: base64, refusal: view ? undefined : t('t4930') }]
  }

  async function loadSvgFiles(files: File[]) {
    // The picker's accept setting is only a hint to the browser, so the type of each file is
    // checked again. Each file of another type is named in an error of its own.
    const svgs = files.filter(({ type }) => type === SVG_IMAGE_TYPE)
    for (const file of files) if (!svgs.includes(file)) refuse(`${file.name} ${t('t3205')}`)
    const names = svgs.map(({ name }) => name)
    // Rows with nothing but names move the dialog on at once. The start button stays disabled
    // until the reading below has selected something.
    setRows(names.map((name) => ({ name })))

    // The files are read side by side, yet Promise.all keeps their order. Of 5 files with 1 that
    // is no SVG and 1 that cannot be read, 4 rows appear first and 3 remain.
    const readRows = (await Promise.all(svgs.map((svg) => read(svg, names)))).flat()
    setRows(readRows)
    setSelected(readRows.flatMap(({ file }) => (file?.view ? [file] : [])))
  }

  return { rows, selected, setSelected, loadSvgFiles }
}

/**
 * With nothing replaced, the count is plain text without the WorkProgress display. Below the
 * counts each failed view gets a line with its cause.
 */
function Counts({ replaced, failed }: ReplaceOutcome) {
  const { t } = useTranslation()
  const { palette, typography } = useTheme()
  const successes = t('t3206', { amount: replaced.length })
  return (
    <Div textAlign="center">
      {replaced.length > 0 ? (
        <WorkProgress isWorking={false} text={successes} />
      ) : (
        <P>{successes}</P>
      )}
      {failed.length > 0 && (
        <P color={palette.error.main}>{t('t3207', { amount: failed.length })}</P>
      )}
      {failed.map(({ view, error }) => (
        <Div key={view.id} fontSize={typography.fontSizeSmall} wordWrap="break-word">
          {`${view.name}: ${describeCause(error, t)}`}
        </Div>
      ))}
    </Div>
  )
}
