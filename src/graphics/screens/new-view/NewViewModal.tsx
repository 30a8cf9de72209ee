/*
 * Collects the kind, name and file of a new view and has useCreateView store it. The kind decides
 * what is required: a cloud view needs a name and may have an image, while any other kind needs a
 * unit file and shows a proposed name. Whether the form can be sent, and the message saying why
 * not, are derived anew on each render. Once useCreateView reports progress, its stages take the
 * place of the form and a single button remains.
 */
import { type SubmitEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ProgressBar } from '@/design/components/progress/ProgressBar'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import type { ButtonProps } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { TextInput } from '@/design/foundation/inputs/TextInput'
import { Div } from '@/design/foundation/styling/primitives'
import { BUTTON_SPINNER } from '@/runtime/modals/ActionDialog'
import { BusyDialog } from '@/runtime/modals/BusyDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useLostSessionLogout } from '@/runtime/session/lostSession'
import { ViewKind } from '@/unit/graphics/constants'
import { getAcceptedImageTypes } from '@/unit/graphics/formats/backgroundFiles'
import { type BackgroundCheck, checkBackgroundFile } from '../../core/files/backgroundFile'
import { ViewFormField } from '../frame/constants'
import { SecurityLevelWarning } from '../frame/SecurityLevelWarning'
import { FileField, ViewKindOptionRow } from './formParts'
import { type LocalProgress, useCreateView } from './useCreateView'
import { useNewViewKinds } from './useNewViewKinds'

interface NewViewModalProps extends ModalProps {
  /** The storage has a view more. */
  onStored: () => void
}

/**
 * caption and label are message keys, translated when the field is rendered.
 */
const IMAGE_FIELD = { name: ViewFormField.VIEW_ATTACHMENT_IMAGE, caption: 't3220', label: 't3217' }
const UNIT_FILE_FIELD = {
  name: ViewFormField.VIEW_LOCAL_GRAPHIC_FILE,
  caption: 't3215',
  label: 't3221',
}

export function NewViewModal({ onClose, onStored }: NewViewModalProps) {
  const { t } = useTranslation()
  const logOut = useLostSessionLogout()
  const formId = useId()
  const kinds = useNewViewKinds()
  // Stays undefined until the user picks a kind or a file. Until then initialKind shows through,
  // so a list of kinds that arrives late can still set the preselection.
  const [chosenKind, setChosenKind] = useState<ViewKind>()
  const [name, setName] = useState('')
  // Two separate holders: the image survives a look at another kind, while the unit file is
  // dropped on each choice of a kind.
  const [image, unitFile] = [useCheckedFile(kinds.isHM60A), useCheckedFile(kinds.isHM60A)]
  // After a failed upload to the unit the unit file is cleared, so it has to be picked again
  // before the form can be sent.
  const { create, isRunning, progress } = useCreateView(kinds, {
    onClose,
    onStored,
    onLocalUploadFailed: unitFile.clear,
  })
  // Yields false as soon as nothing is running, which releases the guard.
  useLeaveGuard(isRunning && 'hold')

  const kind = chosenKind ?? kinds.initialKind
  // While no kind is known the form takes the shape of a cloud view. It cannot be sent in that
  // state, because canSubmit requires a kind.
  const isCloud = !kind || kind === ViewKind.REMOTE_VIEW_CLOUD
  // Everything below works on this pair, so one file field serves both cases.
  const [attachment, field] = isCloud ? [image, IMAGE_FIELD] : [unitFile, UNIT_FILE_FIELD]
  const kindRefusal = kinds.options.find((option) => option.kind === kind)?.refusal
  // A name made of blanks does not count. The image of a cloud view is left out here because it is
  // optional.
  const isFilled = isCloud ? name.trim() !== '' : Boolean(attachment.file)
  // isUsable is true without a file, so a cloud view passes without an image, but a file still
  // being checked blocks sending. Because kind is part of the condition, a truthy canSubmit also
  // tells the compiler in submit that kind is defined.
  const canSubmit = kind && !kindRefusal && isFilled && attachment.isUsable && !isRunning
  // The new view may itself take the last free place.
  const message = isRunning ? undefined : kindRefusal ? t(kindRefusal) : attachment.refusal

  // preventDefault stops the browser from sending the form itself and loading a new page.
  // canSubmit is asked here too, so sending does not rest on the button's disabled state alone.
  function submit(event: SubmitEvent) {
    event.preventDefault()
    if (canSubmit) void create(kind, name, attachment.file)
  }

  // Called without a file, it clears the attachment, which is how the field's remove button works.
  function attach(file?: File) {
    // A file is checked for one kind, which a list that arrives late must not change.
    setChosenKind(kind)
    if (file && kind) void attachment.take(file, kind)
    else attachment.clear()
  }

  // Some local views end with the session over. The closing button then logs the user out instead
  // of just closing the dialog.
  const endsSession = progress?.stage === 'done' && progress.shouldLogout
  // Spread into both sets of buttons. The arrow function keeps the click event from reaching
  // logOut as an argument.
  const finish = { disabled: isRunning, onClick: endsSession ? () => logOut() : onClose }
  // With progress there is nothing left to cancel or send, so one button is enough. The submit
  // button lies outside the form element and is tied to it by formId. Its tooltip carries the same
  // message as the alert in the form.
  const buttons: ButtonProps[] = progress
    ? [{ ...finish, children: t('t44'), variant: 'primary' }]
    : [
        { ...finish, children: t('t45'), variant: 'secondary' },
        {
          children: t('t266'),
          variant: 'primary',
          type: 'submit',
          form: formId,
          disabled: !canSubmit,
          frontComponent: isRunning && BUTTON_SPINNER,
          toolTip: { message, styles: { bubble: { maxWidth: 180 } } },
        },
      ]

  // Dismissing is possible only before anything was sent: both a running creation and any
  // progress, even a failed one, leave the buttons as the way out. During the run inert also
  // blocks the fields, so the values sent cannot be edited meanwhile.
  return (
    <BusyDialog
      title={t('t2209')}
      description={t('t2210')}
      testId="new-view-modal"
      onDismiss={isRunning || progress ? undefined : onClose}
      fillsPhone
      style={{ content: { width: 460 } }}
      actionButtons={buttons.map((button) => ({ ...button, keepsFocus: true, height: 44, py: 0 }))}
    >
      {progress ? (
        <LocalViewProgress progress={progress} />
      ) : (
        <form id={formId} inert={isRunning} onSubmit={submit}>
          {kind === ViewKind.LOCAL_VIEW && (
            <SecurityLevelWarning currentSecurityLevel={kinds.currentSecurityLevel} />
          )}
          <Div role="radiogroup" aria-label={t('t4935')} my="12px">
            {kinds.options.map((option) => (
              <ViewKindOptionRow
                key={option.kind}
                option={option}
                isChecked={option.kind === kind}
                onChoose={() => {
                  setChosenKind(option.kind)
                  // The file was checked for the kind chosen before, and that result says nothing
                  // about the new one.
                  unitFile.clear()
                }}
              />
            ))}
          </Div>
          <TextInput
            name={ViewFormField.VIEW_NAME}
            label={t('t76')}
            autoComplete="off"
            required={isCloud}
            disabled={!isCloud}
            value={isCloud ? name : (kinds.proposedNames[kind] ?? '')}
            onChange={({ target }) => setName(target.value)}
          />
          <FileField
            name={field.name}
            caption={t(field.caption)}
            label={t(field.label)}
            accept={getAcceptedImageTypes(kind, kinds.isHM60A)}
            file={attachment.file}
            disabled={!kind}
            onChange={attach}
          />
          {/* Also here: a finger cannot rest on the button to see its tooltip. */}
          {message && (
            <Alert type="error" testId="new-view-message" message={message} styles={MESSAGE} />
          )}
        </form>
      )}
    </BusyDialog>
  )
}

const MESSAGE = { root: { mt: '16px', mb: 0 } }

/**
 * Holds one file together with the result of its check. There are three states: no file, a file
 * without a check yet, and a file whose check may carry a refusal.
 */
function useCheckedFile(isHM60A: boolean) {
  const { t } = useTranslation()
  const [chosen, setChosen] = useState<{ file: File; check?: BackgroundCheck }>()
  return {
    file: chosen?.file,
    refusal: chosen?.check?.refusal,
    /** Not while it is being checked. */
    isUsable: !chosen || Boolean(chosen.check && !chosen.check.refusal),
    // Also outdates a check still running, since its result then finds no matching file.
    clear: () => setChosen(undefined),
    async take(file: File, kind: ViewKind) {
      // Stored without a check at first: the name appears at once, and isUsable is false until the
      // result is in.
      setChosen({ file })
      const check = await checkBackgroundFile(file, kind, isHM60A, t)
      // Checks may end out of order. If file A is picked and then B while A is still being
      // checked, A's result finds B as the latest file and is dropped. The comparison is by File
      // object, so two files with the same name are not mixed up.
      setChosen((latest) => (latest?.file === file ? { file, check } : latest))
    },
  }
}

/**
 * Shows the stage that useCreateView last reported. Only uploading has a percentage; the restart
 * is a wait without a measure.
 */
function LocalViewProgress({ progress }: { progress: LocalProgress }) {
  const { t } = useTranslation()
  switch (progress.stage) {
    case 'uploading':
      return (
        <Div display="flex" alignItems="center" minHeight={110}>
          <ProgressBar progress={progress.percent} minProgress={5} text={t('t3242')} />
        </Div>
      )
    case 'restarting':
      return <WorkProgress isWorking text={t('t3577')} />
    case 'done':
      return <WorkProgress isWorking={false} text={t('t3578')} />
    // Puts the reason behind a fixed introductory text. The dialog's single button then closes it.
    case 'failed':
      return <Alert type="error" message={`${t('t4936')} ${progress.reason}`} styles={MESSAGE} />
  }
}
