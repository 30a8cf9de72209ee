export const DASHBOARD_POLL = { intervalMs: 15_000 }
