import { testRouteGroup } from './testRouteGroup'

testRouteGroup(8)
