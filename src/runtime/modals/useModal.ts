import { type ComponentType, use, useCallback, useEffect, useEffectEvent, useState } from 'react'
import { ModalContext, type ModalEntry, type ModalProps } from './ModalProvider'

type OwnProps<Props> = Omit<Props, keyof ModalProps> & Partial<ModalProps>

let nextKey = 0

/**
 * A dialog that lives no longer than the calling screen. It gets `props` as they are when it opens;
 * while it is open, only `updateModalProps` changes them, by replacing them all.
 */
export function useModal<Props extends Partial<ModalProps>>(
  Modal: ComponentType<Props>,
  props?: NoInfer<OwnProps<Props>>,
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
