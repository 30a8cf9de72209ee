/*
 * Edits one site of the address book, or adds one when no id is given. The form starts from a
 * decrypted snapshot of the entry, and saving compares three versions: the snapshot, what was
 * typed and what is stored by then. Edits are laid over the stored version; a clash stops the
 * first save with a warning, and a further save goes through. Saving reports and closes by way of
 * `finish`, while removal goes through the password gate.
 */
import { useId, useState } from 'react'
import { type Control, Controller, useController, useForm } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { PasswordInput } from '@/design/components/fields/PasswordInput'
import { Button } from '@/design/foundation/buttons/Button'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { TextInput } from '@/design/foundation/inputs/TextInput'
import { Modal } from '@/design/foundation/modal/Modal'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import {
  type AddressBookEntry,
  findAddressBookEntry,
  PROTOCOL_OPTIONS,
  removeFromAddressBook,
} from '@/unit/address-book/entries'
import {
  addSiteToAddressBook,
  decryptSitePassword,
  editAddressBookEntry,
  type SiteWithPassword,
} from '@/unit/address-book/passwords'
import { toUnitAddress } from '@/unit/session/address'
import { SMALL_DIALOG } from './dialogLook'
import { usePasswordGate } from './usePasswordGate'

interface AddressEntryModalProps extends ModalProps {
  /** Empty for a new site. */
  selectedAddress: Partial<AddressBookEntry>
  /**
   * Decrypts the stored site password when the form opens and again on saving, and is handed on
   * when the site is written.
   */
  addressBookPassword: string
  /**
   * Called when the work is finished, not when the dialog is cancelled.
   */
  onInfoModalClose: () => void
}

type SiteValues = Required<SiteWithPassword>

export function AddressEntryModal(props: AddressEntryModalProps) {
  const { selectedAddress, addressBookPassword, isOpen, onClose, onInfoModalClose } = props
  const { id } = selectedAddress
  const { t } = useTranslation()
  const { attempt, showSuccess } = useNotices()
  // `finish` is a function declaration and therefore hoisted, so it can be handed over before the
  // line that defines it.
  const withPassword = usePasswordGate(finish)
  const formId = useId()
  // Computed once, on the first render, and kept unchanged. It is the baseline that tells what the
  // user edited, so refreshing it later would make edits look untouched.
  const [opened] = useState(() => toFormValues(selectedAddress, addressBookPassword))
  // Stays set while the dialog is mounted: after one warning, later saves overwrite rivals without
  // asking.
  const [isWarned, setWarned] = useState(false)
  const { control, handleSubmit, watch, formState } = useForm({ defaultValues: opened })
  // True until the promise of `attempt` settles; meanwhile the fields and buttons are disabled
  // against a second submit.
  const isSaving = formState.isSubmitting
  // Tests for emptiness alone, to enable the save button. A user name of spaces passes here and is
  // caught by the field's validation on submit.
  const isComplete = watch(['ipAddress', 'user', 'password']).every(Boolean)

  function finish() {
    onInfoModalClose()
    onClose()
  }

  // Runs inside `attempt`. An error thrown here skips `finish`, so the dialog stays open with what
  // was typed.
  function save(values: SiteValues) {
    // Another window may have changed the site since this form opened.
    const stored = toFormValues(
      findAddressBookEntry(id ?? '') ?? selectedAddress,
      addressBookPassword,
    )
    const { merged, hasRivals } = mergeEdits(opened, values, stored)
    // The message is a translation key. Nothing has been written at this point.
    if (hasRivals && !isWarned) {
      setWarned(true)
      throw new Error('t5298')
    }
    // An emptied name is passed on as undefined, not as an empty string.
    const site = { ...merged, name: merged.name || undefined }
    if (id) editAddressBookEntry(id, site, addressBookPassword)
    else addSiteToAddressBook(site, addressBookPassword)
    showSuccess(id ? 't3476' : 't3468')
    finish()
  }

  return (
    <Modal
      {...{ isOpen, onClose }}
      {...SMALL_DIALOG}
      testId="addressBook-info-modal"
      // A stray click must not throw away what was typed.
      shouldCloseOnOverlayClick={false}
      header={
        <Modal.Header title={t(id ? 't3465' : 't3464')} testId="addressBook-info-modal-header" />
      }
      actionButtons={[
        {
          children: t('t45'),
          variant: 'secondary',
          testId: 'addressInfo-close-button',
          disabled: isSaving,
          onClick: onClose,
        },
        {
          children: t('t266'),
          frontComponent: isSaving && <Spinner isTransparent />,
          variant: 'primary',
          testId: 'addressInfo-save-button',
          type: 'submit',
          form: formId,
          disabled: isSaving || !isComplete,
        },
      ]}
    >
      <form
        id={formId}
        data-testid="address-book-item-form"
        onSubmit={handleSubmit((values) => attempt(() => save(values)))}
      >
        <Controller
          control={control}
          name="protocol"
          render={({ field: { value, onChange } }) => (
            <SelectInput
              label={t('t3482')}
              testId="addressInfo-protocol-selectInput"
              options={PROTOCOL_OPTIONS}
              {...{ value, onChange }}
            />
          )}
        />
        {TEXT_FIELDS.map((field) => (
          <SiteField key={field.name} {...field} control={control} disabled={isSaving} />
        ))}
      </form>
      {id && (
        <Button
          block
          small
          variant="tertiary"
          mt={2}
          iconProps={{ glyph: ICON.CLOSE }}
          testId="addressInfo-remove-button"
          disabled={isSaving}
          onClick={() => withPassword(() => removeFromAddressBook(id), { success: 't3475' })}
        >
          {t('t3466')}
        </Button>
      )}
    </Modal>
  )
}

/**
 * The label and requiredAs are translation keys, not finished text.
 */
interface TextField {
  name: 'name' | 'ipAddress' | 'user' | 'password'
  label: string
  /** What the message calls the field when it is missing. Without it the field is optional. */
  requiredAs?: string
  testId: string
}

/**
 * Shown in this order, below the protocol.
 */
const TEXT_FIELDS: TextField[] = [
  { name: 'name', label: 't76', testId: 'addrInfo-name-modal-input' },
  { name: 'ipAddress', label: 't3386', requiredAs: 't3386', testId: 'addrInfo-ipAddr-modal-input' },
  { name: 'user', label: 't923', requiredAs: 't71', testId: 'addrInfo-user-modal-input' },
  { name: 'password', label: 't72', requiredAs: 't72', testId: 'addressInfo-passwordInput' },
]

function SiteField(props: TextField & { control: Control<SiteValues>; disabled: boolean }) {
  const { name, label, requiredAs, testId, control, disabled } = props
  const { t } = useTranslation()
  // Gives true when the field is optional or filled, and otherwise the message, which
  // react-hook-form takes as the error. An address has to leave something after toUnitAddress; the
  // other required fields must hold more than spaces.
  const validate = (text: string) =>
    !requiredAs ||
    (name === 'ipAddress' ? toUnitAddress(text) : text.trim()) !== '' ||
    t('t3268', { field: t(requiredAs) })
  const { field, fieldState } = useController({ name, control, rules: { validate } })
  const Input = name === 'password' ? PasswordInput : TextInput

  return (
    <Input
      {...field}
      {...{ testId, disabled }}
      label={requiredAs ? `${t(label)} ${t('t3513')}` : t(label)}
      error={fieldState.error && { errorMessage: fieldState.error.message }}
      // Or the browser would fill in the login that it remembers for this page.
      autoComplete={name === 'password' ? 'new-password' : 'off'}
      autoCapitalize={requiredAs && 'none'}
      spellCheck={false}
      styles={{ root: { mt: '12px' } }}
    />
  )
}

/** The edited fields over those stored by now. Rivals are edits of a field that has changed there too. */
function mergeEdits(opened: SiteValues, edited: SiteValues, stored: SiteValues) {
  const fields = Object.keys(edited) as (keyof SiteValues)[]
  // Compares with !==, which for the protocol means the same object. toFormValues sees to that by
  // taking it from PROTOCOL_OPTIONS.
  const differ = (a: SiteValues, b: SiteValues) => (field: keyof SiteValues) =>
    a[field] !== b[field]
  const typed = fields.filter(differ(opened, edited))
  // Opened as 'admin', typed as 'ops', stored by now as 'root': a rival. Had the other window also
  // stored 'ops', or left 'admin', there would be none.
  const rivals = typed.filter(differ(opened, stored)).filter(differ(edited, stored))
  const edits = Object.fromEntries(typed.map((field) => [field, edited[field]]))
  // Fields that were not edited take the stored value, so a change made elsewhere survives this
  // save.
  return { merged: { ...stored, ...edits }, hasRivals: rivals.length > 0 }
}

/**
 * Fills each gap with an empty string, so inputs are controlled from the start. A missing or
 * unknown protocol becomes the first option. The option is looked up by value, so that two
 * readings of one entry yield the same object.
 */
function toFormValues(entry: Partial<AddressBookEntry>, addressBookPassword: string): SiteValues {
  const { protocol, name = '', ipAddress = '', user = '' } = entry
  return {
    protocol:
      PROTOCOL_OPTIONS.find(({ value }) => value === protocol?.value) ?? PROTOCOL_OPTIONS[0],
    name,
    ipAddress,
    user,
    password: decryptSitePassword(entry, addressBookPassword),
  }
}
