// Where the floors above take it from.
export * from '@/platform/records'
