export { createClient } from './client'
export { createStore } from './store'
