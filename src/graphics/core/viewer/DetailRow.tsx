import { DisplayDataItem } from '@/design/components/forms/DisplayDataItem'

export interface DetailRowProps {
  label: string
  value?: string
}

export function DetailRow({ label, value }: DetailRowProps) {
  return <DisplayDataItem {...{ label, value }} styles={{ root: { py: '2px' } }} />
}
