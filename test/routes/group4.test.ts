import { openRoutes } from './openRoutes'

openRoutes(4)
