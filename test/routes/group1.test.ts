import { openRoutes } from './openRoutes'

openRoutes(1)
