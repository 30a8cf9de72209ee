/** What the desktop shell asks of the program that draws its window. */
export interface DesktopHost {
  /** The window stays out of sight, as far as the host can, until `show`. */
  openWindow(options: WindowOptions): Promise<DesktopWindow>
}

export interface WindowOptions {
  title: string
  width: number
  height: number
  backgroundColor: string
  iconPath: string
  /** The command line from which the page's `desktopConstants` are collected. */
  pageArguments: string[]
}

export interface DesktopWindow {
  onFirstPaint(listener: () => void): void
  show(): void
  setMenuBarVisible(isVisible: boolean): void
  /** Starts the load. Only this page gets the constants, which may hold tokens. */
  load(url: string): void
  openDeveloperTools(): void
}
