export interface DynListLabel {
  name?: string
  value?: string
}

/** "Off:0; On:1" */
export function formatDynListLabels(labels: readonly DynListLabel[]) {
  return labels.map(({ name = '', value = '' }) => `${name}:${value}`).join('; ')
}

export function parseDynListLabels(text: string | undefined): DynListLabel[] {
  if (!text) return []
  return text.split(';').map((entry) => {
    const [name, value] = entry.trim().split(':')
    return { name, value }
  })
}

/** The names and values in turn, as the file holds them: "Off,0,On,1". */
export function toCommaFields(list: string) {
  return list.replace(/:|; /g, ',')
}
