import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { TextInput, type TextInputProps } from '@/design/foundation/inputs/TextInput'
import { useNotices } from '@/runtime/hooks/useNotices'
import { DIGITS_ONLY_PATTERN } from '@/unit/layout/enumerations'
import type { DiscoveryTableRow } from '@/unit/layout/layoutRow'
import { type Rows, UNSET_ADDRESS, validateAddress } from '@/unit/layout/rowEdits'
import { useRefriglayout } from '../RefrigLayoutProvider'

interface NameCellProps {
  row: DiscoveryTableRow
  maxLength: number | undefined
  disabled?: boolean
  onChange: (name: string) => void
}

export function NameCell({ row, onChange, ...field }: NameCellProps) {
  const { t } = useTranslation()
  return <DraftInput {...field} aria-label={t('t76')} value={row.name} onCommit={onChange} />
}

interface AddressCellProps {
  row: DiscoveryTableRow
  /** Those whose addresses it must not take. */
  allRows: Rows
  maxAddress: string
  disabled: boolean
  noticeTestId: string | undefined
  onChange: (address: string) => void
}

/** A refused address is unset: the nearest allowed one would be another controller's. */
export function AddressCell(props: AddressCellProps) {
  const { row, allRows, maxAddress, disabled, noticeTestId, onChange } = props
  const { t } = useTranslation()
  const { showError } = useNotices()
  const { update } = useRefriglayout()

  function commit(address: string) {
    const refusal = validateAddress(address, row.deviceId, allRows, Number.parseInt(maxAddress, 10))
    if (refusal) {
      const text = t(refusal, { maxAddr: maxAddress })
      showError(text, { title: 't17', seconds: 3, testId: noticeTestId })
      update(({ refusals }) => ({ refusals: refusals + 1 }))
    }
    onChange(refusal ? UNSET_ADDRESS : address)
  }

  return (
    <DraftInput
      aria-label={t('t57')}
      inputMode="numeric"
      maxLength={maxAddress.length || undefined}
      disabled={disabled}
      value={row.address}
      filter={toAddress}
      onFocus={({ target }) => target.select()}
      onCommit={commit}
    />
  )
}

/** Without leading zeros, or "012" would pass for another address than "12". */
function toAddress(typed: string) {
  return typed === '' || DIGITS_ONLY_PATTERN.test(typed) ? String(Number(typed)) : undefined
}

type DraftInputProps = Omit<TextInputProps, 'filter'> & {
  value: string
  /** Gives the text to show, or none to ignore the change. */
  filter?: (typed: string) => string | undefined
  onCommit: (text: string) => void
}

/** Hands a changed text on when it is left, and also when its row scrolls out of the page. */
function DraftInput({ value, filter, onCommit, ...field }: DraftInputProps) {
  const [draft, setDraft] = useState<string>()
  // A browser may report a blur for a field that it removes, and one commit is enough.
  const pending = useRef<string>(undefined)

  function show(text: string | undefined) {
    pending.current = text
    setDraft(text)
  }

  function commit() {
    const text = pending.current
    show(undefined)
    if (text !== undefined && text !== value) onCommit(text)
  }
  const commitOnRemoval = useEffectEvent(commit)
  useEffect(() => () => commitOnRemoval(), [])

  return (
    <TextInput
      size="small"
      autoComplete="off"
      styles={{ root: { width: '100%' } }}
      {...field}
      value={draft ?? value}
      onChange={({ target }) => show(filter ? (filter(target.value) ?? draft) : target.value)}
      onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
      onBlur={commit}
    />
  )
}
