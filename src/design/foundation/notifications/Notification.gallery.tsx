import { Button } from '../buttons/Button'
import { useTheme } from '../theme/ThemeProvider'
import { notification } from './notification'
import { NotificationType } from './notificationTypes'

const TEXTS = { message: 'Database backup', description: 'Unit 2 has 14 MB of free space left.' }

export function Types() {
  const theme = useTheme()
  return (
    <div className="gallery-row">
      {Object.values(NotificationType).map((type) => (
        <Button
          key={type}
          variant="secondary"
          onClick={() => notification[type]({ ...TEXTS, theme })}
        >
          {type}
        </Button>
      ))}
      <Button variant="secondary" onClick={() => notification.open({ ...TEXTS, theme })}>
        No type
      </Button>
    </div>
  )
}

export function Placements() {
  const theme = useTheme()
  return (
    <div className="gallery-row">
      {['topLeft', 'topRight', 'bottomLeft', 'bottomRight'].map((placement) => (
        <Button
          key={placement}
          variant="secondary"
          onClick={() => notification.info({ message: placement, placement, theme })}
        >
          {placement}
        </Button>
      ))}
    </div>
  )
}

export function ClosedByKey() {
  const upload = { key: 'upload', message: 'Uploading', duration: 0, theme: useTheme() }
  return (
    <div className="gallery-row">
      <Button variant="secondary" onClick={() => notification.info(upload)}>
        Start
      </Button>
      <Button variant="secondary" onClick={() => notification.close(upload.key)}>
        Finish
      </Button>
      <Button variant="tertiary-outlined" onClick={notification.destroy}>
        Remove all
      </Button>
    </div>
  )
}
