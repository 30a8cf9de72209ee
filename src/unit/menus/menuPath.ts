// A screen keeps the chosen menus in its path: below its route, one id for each level.

export function getPathMenuIds(route: string, pathname: string): string[] {
  const routeSegments = route.split('/')
  return pathname
    .split('/')
    .filter((segment) => !routeSegments.some((routeSegment) => routeSegment.includes(segment)))
}

export function toMenuPath(route: string, menuIds: readonly string[]): string {
  return [route, ...menuIds].join('/')
}

/** A full id counts as a whole segment only: "20091-1" is not on the way to "20091-10". */
export function pathHasMenu(pathname: string, menuId: string): boolean {
  return menuId.includes('-') ? pathname.split('/').includes(menuId) : pathname.includes(menuId)
}
