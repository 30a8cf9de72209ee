import { pollThroughErrors } from '@/runtime/request-cache/pollThroughErrors'

export const DASHBOARD_POLL = pollThroughErrors(15_000)
