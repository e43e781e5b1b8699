import { openRoutes } from './openRoutes'

openRoutes(6)
