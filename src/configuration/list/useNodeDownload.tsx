import { type ComponentType, useEffect, useRef, useState } from 'react'
import type { ModalProps, OwnProps } from '@/runtime/modals/ModalProvider'
import { useModal } from '@/runtime/modals/useModal'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import type { ListChoice, TargetList } from '@/unit/menus/listTarget'
import { uploadNetworkNodes } from '@/unit/menus/listWrite'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import {
  type DownloadWatch,
  mergeNetworkNodeHeaderRows,
  NEW_DOWNLOAD_WATCH,
  watchDownload,
} from '@/unit/menus/nodeDownload'
import { fetchPollingSuspension } from '@/unit/site/pollingSuspension'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { DownloadProgressModal, PollingSuspensionModal } from './NodeDownloadDialogs'
import { useListInterval } from './useListRows'

const DOWNLOAD_PAGE: string = ConfigurationMenuId.NETWORK_NODES_DOWNLOAD_PAGE

interface Download {
  /** Of the unit that was told to download. */
  url: string
  watch: DownloadWatch
  /** As the unit last said during this download. */
  isSuspended?: boolean
  isDismissed?: boolean
}

/**
 * Follows a download to the network nodes with a dialog, and offers the upload that lets the unit
 * poll them again. Leaving the page or the unit ends it.
 */
export function useNodeDownload({ unit, menuId }: ListChoice, hasPollFailed: boolean) {
  const { user } = useAuth()
  const loginUrl = useXmlUrl().url
  const firstPage = useRef<readonly ConfigurationItem[]>([])
  const [download, setDownload] = useState<Download>()
  const change = (fields: Partial<Download>) =>
    setDownload((held) => held && { ...held, ...fields })

  const isShown = menuId === DOWNLOAD_PAGE && download?.url === getUnitUrl(loginUrl, unit)
  if (download && !isShown) setDownload(undefined)
  const watch = download?.watch

  usePoll(
    download &&
      user &&
      watch?.stage !== 'complete' && ['suspension during a download', download.url, user],
    ([, url, user]) => fetchPollingSuspension(url, user, true),
    {
      intervalMs: useListInterval(),
      onAnswer: ({ enabled }) => change({ isSuspended: Boolean(Number(enabled)) }),
    },
  )

  const upload = useUserCommand(uploadNetworkNodes)
  function onAnswer(shallUpload: boolean) {
    setDownload(undefined)
    if (shallUpload && download) void upload.run({ url: download.url, user })
  }
  const onDismiss = hasPollFailed ? () => change({ isDismissed: true }) : undefined
  const withHeader = ({ items, page }: TargetList) =>
    mergeNetworkNodeHeaderRows(firstPage.current, items, page)

  return {
    /** For an accepted write. No poll that started before it may reach `notePoll` afterwards. */
    noteWrite(item: ConfigurationItem, list: TargetList) {
      if (list.menuId !== DOWNLOAD_PAGE || item.li !== withHeader(list)[0]?.li) return
      setDownload({ url: getUnitUrl(loginUrl, list.unit), watch: NEW_DOWNLOAD_WATCH })
    },

    notePoll(list: TargetList) {
      if (list.menuId !== DOWNLOAD_PAGE) return
      if (list.page === '0') firstPage.current = list.items
      const rows = withHeader(list)
      setDownload(
        (held) => held && { ...held, watch: watchDownload(held.watch, rows), isDismissed: false },
      )
    },

    dialogs: (
      <>
        {watch?.stage === 'inProgress' && !download?.isDismissed && (
          <OpenDialog Dialog={DownloadProgressModal} props={{ lines: watch.lines, onDismiss }} />
        )}
        {watch?.stage === 'complete' && download?.isSuspended && (
          <OpenDialog Dialog={PollingSuspensionModal} props={{ onAnswer }} />
        )}
      </>
    ),
  }
}

/** Has the modal manager show a dialog for as long as this is drawn, with its latest properties. */
function OpenDialog<Props extends ModalProps>({
  Dialog,
  props,
}: {
  Dialog: ComponentType<Props>
  props: OwnProps<Props>
}) {
  const [, , show] = useModal(Dialog as ComponentType<ModalProps>)
  useEffect(() => show(props), [show, props])
  return null
}
