import { testRouteGroup } from './testRouteGroup'

testRouteGroup(6)
