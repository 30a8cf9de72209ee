import { type ComponentType, use, useCallback, useEffect, useEffectEvent, useState } from 'react'
import { ModalContext, type ModalEntry, type ModalProps, type OwnProps } from './ModalProvider'

/** They may be left out only when the dialog requires none. */
type PropsArgument<Props> =
  object extends OwnProps<Props> ? [props?: OwnProps<Props>] : [props: OwnProps<Props>]

let nextKey = 0

/**
 * A dialog that lives no longer than the calling screen. It gets `props` as they are when it opens;
 * while it is open, only `updateModalProps` changes them, by replacing them all.
 */
export function useModal<Props extends Partial<ModalProps>>(
  Modal: ComponentType<Props>,
  ...[props]: PropsArgument<NoInfer<Props>>
) {
  const { showModalComponent, hideModalComponent } = use(ModalContext)
  const [key] = useState(() => String(nextKey++))
  const [isOpen, setIsOpen] = useState(false)
  const openModal = useCallback(() => setIsOpen(true), [])
  const closeModal = useCallback(() => setIsOpen(false), [])

  const [entry] = useState({ key, Modal: Modal as ModalEntry['Modal'], onClose: closeModal })
  const updateModalProps = useCallback(
    (props: OwnProps<Props>) => showModalComponent({ ...entry, props }),
    [entry, showModalComponent],
  )

  const show = useEffectEvent(() =>
    showModalComponent({ ...entry, Modal: Modal as ModalEntry['Modal'], props: props ?? {} }),
  )
  useEffect(() => {
    if (isOpen) show()
    return () => hideModalComponent(key)
  }, [isOpen, key, hideModalComponent])

  return [openModal, closeModal, updateModalProps] as const
}
