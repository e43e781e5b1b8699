import { openRoutes } from './openRoutes'

openRoutes(8)
