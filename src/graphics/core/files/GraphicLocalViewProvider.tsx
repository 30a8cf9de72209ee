import { createContext, type PropsWithChildren, use, useMemo, useState } from 'react'
import type { ProjectDataPoint } from '@/unit/graphics/formats/projectDataPoint'
import type { Rules } from '@/unit/graphics/model/Rules'
import type { readVizFiles } from '@/unit/graphics/vizFiles'

type VizFiles = Awaited<ReturnType<typeof readVizFiles>>

interface LocalViewState {
  localGraphicsVizFileData: VizFiles | null
  localView: VizFiles | null
  viewName: string
  localGraphicsXml: string
  localGraphicsRules: Rules | null
  /** The file as it was read. */
  localGraphicsActualB64Bytes: Uint8Array | null
  isSavedChanged: boolean
  enforcementLevel: string
  /** Whether the unit is of generation G09 or G10. */
  isHM60A: boolean
  originalDataPoints: ProjectDataPoint[]
}

const INITIAL_STATE: LocalViewState = {
  localGraphicsVizFileData: null,
  localView: null,
  viewName: '',
  localGraphicsXml: '',
  localGraphicsRules: null,
  localGraphicsActualB64Bytes: null,
  isSavedChanged: false,
  enforcementLevel: '',
  isHM60A: false,
  originalDataPoints: [],
}

function createSetters(change: (update: (state: LocalViewState) => LocalViewState) => void) {
  const setterOf =
    <Field extends keyof LocalViewState>(field: Field) =>
    (value: LocalViewState[Field]) =>
      change((state) => (state[field] === value ? state : { ...state, [field]: value }))
  return {
    setLocalGraphicsVizFileData: setterOf('localGraphicsVizFileData'),
    setLocalView: setterOf('localView'),
    setViewName: setterOf('viewName'),
    setLocalGraphicsXml: setterOf('localGraphicsXml'),
    setLocalGraphicsRules: setterOf('localGraphicsRules'),
    setLocalGraphicsActualB64Bytes: setterOf('localGraphicsActualB64Bytes'),
    setIsSavedChanges: setterOf('isSavedChanged'),
    setEnforcementLevel: setterOf('enforcementLevel'),
    setIsHM60A: setterOf('isHM60A'),
    setOriginalDataPoints: setterOf('originalDataPoints'),
  }
}

export const LocalViewContext = createContext<
  (LocalViewState & ReturnType<typeof createSetters>) | null
>(null)

/** What the editor of a local graphic shares with its dialogs. */
export function GraphicLocalViewProvider({ children }: PropsWithChildren) {
  const [state, setState] = useState(INITIAL_STATE)
  const [setters] = useState(() => createSetters(setState))
  const value = useMemo(() => ({ ...state, ...setters }), [state, setters])
  return <LocalViewContext value={value}>{children}</LocalViewContext>
}

export function useLocalView() {
  const value = use(LocalViewContext)
  if (!value) throw new Error('useLocalView must be used within a GraphicLocalViewProvider')
  return value
}
